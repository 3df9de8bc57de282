import { ChatOutbox, type OutboxOwner } from "../model/outbox/ChatOutbox.ts";
import { deleteMessages } from "../model/outbox/deleteMessages.ts";

/**
 * Nobody gets a message that was to be sent later. Telegram may just be taking it in: should the program end now, the next
 * run deletes it.
 */
export async function callOff(account: OutboxOwner, chatId: number, messageId: number): Promise<void> {
  const box = ChatOutbox.of(account, chatId);
  const part = box.partWithId(messageId);
  if (part) box.takeBack(part);
  await deleteMessages(account.td, chatId, [messageId]);
}
