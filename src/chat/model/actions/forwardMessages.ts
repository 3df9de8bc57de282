import { messageRights } from "../../../tdlib/messageRights.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { ForwardOptions } from "../records/ForwardOptions.ts";
import { ChatOutbox, type OutboxOwner } from "../sending/ChatOutbox.ts";
import type { OutboxEntry } from "../sending/OutboxEntry.ts";
import { messagePrice } from "./messagePrice.ts";

/** A message may not leave its chat in the way that was chosen. */
export class ForwardBlockedException extends Error {
  override readonly name = "ForwardBlockedException";
}

const mostPerRequest = 100;

const protectionMarks = [
  "can_be_forwarded",
  "can_be_copied",
  "protected",
  "forwards restricted",
  "message was not forwarded",
  "message can't be forwarded",
  "message cannot be forwarded",
  "message_copy_forbidden",
  "chat_forwards_restricted",
];

/** Whether forwarding failed because the content is protected. */
export function isForwardProtectedError(error: unknown): boolean {
  if (error instanceof ForwardBlockedException) return true;
  const text = String(error).toLowerCase();
  return protectionMarks.some((mark) => text.includes(mark));
}

/**
 * Forwards all of the messages or, when one is protected, none. Fails when Telegram takes fewer. False when they cost
 * Stars that the user doesn't want to pay.
 */
export async function forwardMessagesWithOptions(
  account: OutboxOwner,
  fromChatId: number,
  messageIds: readonly number[],
  options: ForwardOptions,
  toChatId: number,
  agreesToStars: (stars: number) => Promise<boolean>,
): Promise<boolean> {
  const { td } = account;
  const isCopy = options.sendCopy || options.removeCaption;
  await checkAllowed(td, fromChatId, messageIds, isCopy ? "can_be_copied" : "can_be_forwarded");
  const stars = await messagePrice(td, toChatId);
  if (!(await agreesToStars(stars * messageIds.length))) return false;
  await forwardAll(account, fromChatId, messageIds, toChatId, { ...options, sendCopy: isCopy, stars });
  return true;
}

interface Fate extends Partial<ForwardOptions> {
  /** For each message. */
  readonly stars?: number;
  readonly topicId?: number;
}

/** The forward itself; TDLib takes a hundred ids at a time, in ascending order only. */
export async function forwardAll(
  account: OutboxOwner,
  fromChatId: number,
  messageIds: readonly number[],
  toChatId: number,
  { sendCopy = false, removeCaption = false, stars = 0, topicId }: Fate = {},
): Promise<void> {
  const ids = [...messageIds].sort((a, b) => a - b);
  const box = ChatOutbox.of(account, toChatId);
  const refusals: unknown[] = [];
  const date = Math.floor(Date.now() / 1000);
  const answers: Promise<boolean>[] = [];
  for (let start = 0; start < ids.length; start += mostPerRequest) {
    const parts = ids.slice(start, start + mostPerRequest).map((id) => ({
      content: {
        "@type": "inputMessageForwarded",
        from_chat_id: fromChatId,
        message_id: id,
      } as const,
    }));
    const forwarded = { fromChatId, sendCopy, removeCaption };
    const entry: OutboxEntry = { parts, forwarded, stars, topicId, date, state: "waiting" };
    answers.push(box.add(entry, undefined, (error) => refusals.push(error) > 0));
  }
  await Promise.all(answers);
  if (refusals.length > 0) throw refusals[0];
}

/** Whether all of the messages may leave their chat in one way or another, as far as anybody knows. */
export async function canBeForwarded(
  td: Pick<TdAccount, "ask">,
  chatId: number,
  messageIds: readonly number[],
): Promise<boolean> {
  const all = await messageRights(td, chatId, messageIds);
  return all.every((rights) => !rights || rights.can_be_forwarded || rights.can_be_copied);
}

/** Fails when one of the messages may not leave its chat in this way. */
export async function checkAllowed(
  td: Pick<TdAccount, "ask">,
  chatId: number,
  messageIds: readonly number[],
  way: "can_be_copied" | "can_be_forwarded",
): Promise<void> {
  for (const rights of await messageRights(td, chatId, messageIds)) {
    // What can't be checked is left to the forward itself.
    if (rights && !rights[way]) throw new ForwardBlockedException();
  }
}
