import { TelegramError } from "../line/TelegramSession.ts";
import type { Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import type { GroupInfo, ServerChat } from "../world/ServerChat.ts";
import { withUsername } from "./contacts.ts";
import type { Methods } from "./Methods.ts";

/** Groups and channels that the user makes, and what they are called. */
export const newChats: Methods = {
  "channels.createChannel": (account, { title, about, megagroup }) => {
    const info: GroupInfo = { title, about, isMegagroup: megagroup, isMine: true, members: [account.me] };
    const chat = account.openChat("channel", account.nextNumber(), info);
    return tellService(account, chat, { _: "messageActionChannelCreate", title });
  },
  "channels.checkUsername": (account, { username }) => !withUsername(account, username),
  "channels.updateUsername": (account, { channel, username }) => {
    if (username && withUsername(account, username)) throw new TelegramError(400, "USERNAME_OCCUPIED");
    account.chatOf(channel).info.username = username || undefined;
    return true;
  },
  "channels.inviteToChannel": (account, { channel, users }) => {
    const { info } = account.chatOf(channel);
    const added = users.map((user) => account.chatOf(user).id);
    info.members = [...(info.members ?? []), ...added];
    return { _: "messages.invitedUsers", updates: account.updates() };
  },
  "channels.editTitle": (account, { channel, title }) => rename(account, account.chatOf(channel), title),
  "messages.editChatTitle": (account, { chat_id, title }) =>
    rename(account, account.openChat("group", Number(chat_id)), title),
};

function rename(account: TelegramAccount, chat: ServerChat, title: string): Written<"Updates"> {
  if (chat.info.title === title) throw new TelegramError(400, "CHAT_NOT_MODIFIED");
  chat.info.title = title;
  return tellService(account, chat, { _: "messageActionChatEditTitle", title });
}

/** What happened to a chat stands among its messages. */
function tellService(
  account: TelegramAccount,
  chat: ServerChat,
  action: Written<"MessageAction">,
): Written<"Updates"> {
  return account.updates(account.recordNew(chat, account.addMessage(chat, account.me, "", { action })));
}
