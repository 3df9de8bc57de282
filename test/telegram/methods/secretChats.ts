import { TelegramError } from "../line/TelegramSession.ts";
import type { Read } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import { keepFile, SecretChat } from "../world/SecretChat.ts";
import { now } from "../world/time.ts";
import { uploaded } from "./files.ts";
import type { Methods } from "./Methods.ts";

/** Telegram's part in secret chats: it passes on what it can't read. */
export const secretChats: Methods = {
  "messages.requestEncryption": (account, { user_id, random_id, g_a }) =>
    new SecretChat(account, account.chatOf(user_id), true, random_id, g_a).waiting,
  "messages.acceptEncryption": (account, { peer, g_b }) => chatOf(account, peer.chat_id).open(g_b),
  "messages.discardEncryption": (account, { chat_id }) => {
    chatOf(account, chat_id).isClosed = true;
    return true;
  },
  "messages.sendEncrypted": (account, { peer, data }) => take(account, peer, data),
  "messages.sendEncryptedService": (account, { peer, data }) => take(account, peer, data),
  "messages.sendEncryptedFile": (account, { peer, data, file }) => {
    if (!("parts" in file)) throw new TelegramError(400, "FILE_ID_INVALID");
    const content = uploaded(account, file);
    const { date } = take(account, peer, data, content);
    return { _: "messages.sentEncryptedFile", date, file: keepFile(account, content, file.key_fingerprint) };
  },
  "messages.readEncryptedHistory": (account, { peer, max_date }) => {
    chatOf(account, peer.chat_id).readUntil = max_date;
    return true;
  },
  "messages.setEncryptedTyping": () => true,
  "messages.receivedQueue": () => [],
};

function chatOf(account: TelegramAccount, id: number): SecretChat {
  const chat = account.secretChats.find((one) => one.id === id);
  if (!chat) throw new TelegramError(400, "CHAT_ID_INVALID");
  if (chat.isClosed) throw new TelegramError(400, "ENCRYPTION_DECLINED");
  return chat;
}

function take(
  account: TelegramAccount,
  { chat_id }: Read<"InputEncryptedChat">,
  data: Buffer,
  file?: Buffer,
) {
  chatOf(account, chat_id).receive(data, file);
  return { _: "messages.sentEncryptedMessage", date: now() } as const;
}
