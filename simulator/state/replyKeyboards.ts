import type * as td from "../../protocol/generated/td.ts";
import { refuse } from "../core/requests.ts";
import type { Chat } from "./Chat.ts";
import type { World } from "./World.ts";

/** A bot's new keyboard takes the place of the one before. */
export function followKeyboard(world: World, chat: Chat, message: td.message): void {
  if (message.reply_markup?.["@type"] !== "replyMarkupShowKeyboard") return;
  const update = { chat_id: chat.id, reply_markup_message: message };
  world.chats.change(
    chat,
    { reply_markup_message_id: message.id },
    { "@type": "updateChatReplyMarkup", ...update },
  );
}

/** A keyboard for one answer has had it. TDLib keeps it, and says that it's no longer to be shown by itself. */
export function useUpKeyboard(world: World, chat: Chat, message: td.message): void {
  const { reply_markup: markup } = message;
  if (markup?.["@type"] !== "replyMarkupShowKeyboard" || !markup.one_time)
    refuse(400, "Do not need to delete non one-time keyboard");
  const used = { ...message, reply_markup: { ...markup, is_personal: false } };
  chat.messages.put(used);
  followKeyboard(world, chat, used);
}
