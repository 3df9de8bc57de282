import type { Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import type { ServerChat } from "./ServerChat.ts";
import type { ServerMessage } from "./ServerMessage.ts";
import { tlReactions } from "./tlMessage.ts";

/** How somebody hears of a reaction. To who was away, the message has been edited: the library doesn't ask for them. */
export const reactionUpdates = (
  account: TelegramAccount,
  chat: ServerChat,
  message: ServerMessage,
): Written<"Update">[] => [
  {
    _: "updateMessageReactions",
    peer: chat.peer,
    msg_id: message.id,
    reactions: tlReactions(message, account.me),
  },
  account.recordEdit(chat, message),
];
