import { TelegramError } from "../line/TelegramSession.ts";
import type { Read } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import { keepFile, SecretChat } from "../world/SecretChat.ts";
import type { ServerSecretChat } from "../world/ServerSecretChat.ts";
import { now } from "../world/time.ts";
import { uploaded } from "./files.ts";
import type { Methods } from "./Methods.ts";

/** Telegram's part in secret chats: it passes on what it can't read. */
export const secretChats: Methods = {
  "messages.requestEncryption": (account, query) => {
    const { user_id, random_id, g_a } = query;
    const chat = account.chatOf(user_id);
    const joined = account.neighbours?.startSecretChat(account, chat, query);
    return (joined ?? new SecretChat(account, chat, true, random_id, g_a)).waiting;
  },
  "messages.acceptEncryption": (account, { peer, g_b, key_fingerprint }) =>
    chatOf(account, peer).open(g_b, key_fingerprint),
  "messages.discardEncryption": (account, { chat_id, delete_history }) => {
    chatOf(account, { chat_id }).end(account, Boolean(delete_history));
    return true;
  },
  "messages.sendEncrypted": (account, { peer, random_id, data }) => {
    const file = { _: "encryptedFileEmpty" } as const;
    const message = { ...envelope(peer, random_id, data), file };
    chatOf(account, peer).take(account, { _: "encryptedMessage", ...message });
    return { _: "messages.sentEncryptedMessage", date: message.date };
  },
  "messages.sendEncryptedService": (account, { peer, random_id, data }) => {
    const message = envelope(peer, random_id, data);
    chatOf(account, peer).take(account, { _: "encryptedMessageService", ...message });
    return { _: "messages.sentEncryptedMessage", date: message.date };
  },
  "messages.sendEncryptedFile": (account, { peer, random_id, data, file: given }) => {
    if (!("parts" in given)) throw new TelegramError(400, "FILE_ID_INVALID");
    const content = uploaded(account, given);
    const file = keepFile(account, content, given.key_fingerprint);
    const message = { ...envelope(peer, random_id, data), file };
    chatOf(account, peer).take(account, { _: "encryptedMessage", ...message }, content);
    return { _: "messages.sentEncryptedFile", date: message.date, file };
  },
  "messages.readEncryptedHistory": (account, { peer, max_date }) => {
    chatOf(account, peer).noteRead(account, max_date);
    return true;
  },
  "messages.setEncryptedTyping": (account, { peer, typing }) => {
    if (typing) chatOf(account, peer).noteTyping(account);
    return true;
  },
  "messages.receivedQueue": () => [],
};

function chatOf(
  account: TelegramAccount,
  { chat_id }: Pick<Read<"InputEncryptedChat">, "chat_id">,
): ServerSecretChat {
  const chats: readonly ServerSecretChat[] = [
    ...account.secretChats,
    ...(account.neighbours?.secretChats ?? []),
  ];
  const chat = chats.find((one) => one.id === chat_id);
  if (!chat) throw new TelegramError(400, "CHAT_ID_INVALID");
  if (chat.isClosed) throw new TelegramError(400, "ENCRYPTION_DECLINED");
  return chat;
}

const envelope = <Id>({ chat_id }: Read<"InputEncryptedChat">, random_id: Id, bytes: Buffer) => ({
  random_id,
  chat_id,
  date: now(),
  bytes,
});
