import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdError } from "../../../tdlib/TdError.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { OutboxOwner } from "../outbox/ChatOutbox.ts";
import { checkAllowed, forwardAll } from "./forwardMessages.ts";

export async function saveFavoriteSticker(td: TdAccount, fileId: number): Promise<void> {
  await td.query({ "@type": "addFavoriteSticker", sticker: { "@type": "inputFileId", id: fileId } });
}

/** Forwards messages to the user's own chat; resolves with how many there were to forward. */
export async function forwardToSavedMessages(
  account: OutboxOwner,
  fromChatId: number,
  messageIds: readonly number[],
): Promise<number> {
  if (messageIds.length === 0) return 0;
  const { td } = account;
  await checkAllowed(td, fromChatId, messageIds, "can_be_forwarded");
  const me = await td.query({ "@type": "getMe" });
  const userId = TdJson.integer(me, "id");
  if (userId === undefined) throw new TdError(0, "Missing current user id");
  const chat = await td.query({ "@type": "createPrivateChat", user_id: userId, force: false });
  const chatId = TdJson.integer(chat, "id");
  if (chatId === undefined) throw new TdError(0, "Missing Saved Messages chat id");
  return forwardAll(account, fromChatId, messageIds, chatId);
}
