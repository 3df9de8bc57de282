import { AppStrings } from "../../../l10n/AppStrings.ts";
import { ExplainedError } from "../../../l10n/ExplainedError.ts";
import { messageRights } from "../../../tdlib/messageRights.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { TdError } from "../../../tdlib/TdError.ts";
import { ChatOutbox, type OutboxOwner, type TakeRefused } from "../outbox/ChatOutbox.ts";
import type { Delivery } from "../outbox/deliver.ts";
import { isOriginalDeleted } from "../outbox/isOriginalDeleted.ts";
import { newEntry } from "../outbox/newEntry.ts";
import type { OutboxEntry, OutboxPart } from "../outbox/OutboxEntry.ts";
import type { ForwardOptions } from "../records/ForwardOptions.ts";
import { contents } from "../sending/contents.ts";
import { messagePrice } from "./messagePrice.ts";

/** A message may not leave its chat in the way that was chosen. */
export class ForwardBlockedException extends ExplainedError {
  override readonly name = "ForwardBlockedException";

  constructor() {
    super(AppStrings.t("chatForwardProtected"));
  }
}

const mostPerRequest = 100;

const protectionMarks = [
  "can_be_forwarded",
  "can_be_copied",
  "protected",
  "forwards restricted",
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
 * Forwards all of the messages that weren't deleted meanwhile or, when one is protected, none. Fails when TDLib takes
 * fewer. Undefined when they cost Stars that the user doesn't want to pay. What Telegram refuses later stays in the
 * chat, to be sent again.
 */
export async function forwardMessagesWithOptions(
  account: OutboxOwner,
  fromChatId: number,
  messageIds: readonly number[],
  options: ForwardOptions & Pick<Fate, "topicId">,
  toChatId: number,
  agreesToStars: (stars: number) => Promise<boolean>,
): Promise<Delivery | undefined> {
  const { td } = account;
  const sendCopy = options.sendCopy || options.removeCaption;
  const box = ChatOutbox.of(account, toChatId);
  const entries = entriesOf(td, fromChatId, messageIds, { ...options, sendCopy });
  // Telegram may take a while to tell, and the page may end meanwhile.
  for (const entry of entries) box.addHeld(entry);
  let stars: number | undefined;
  try {
    await checkAllowed(td, fromChatId, messageIds, sendCopy ? "can_be_copied" : "can_be_forwarded");
    const price = await messagePrice(td, toChatId);
    if (await agreesToStars(price * messageIds.length)) stars = price;
  } finally {
    if (stars === undefined) for (const { parts } of entries) for (const part of parts) box.takeBack(part);
  }
  if (stars === undefined) return undefined;
  const price = stars;
  const parts = await sendAll(entries, (entry, takeRefused) => box.retry(entry, price, takeRefused));
  const arrived = countLeft(box, parts);
  // Nobody may be waiting any more.
  arrived.catch(() => {});
  return { count: parts.length, arrived };
}

/** How many there are once Telegram has answered: others may have been deleted meanwhile. */
async function countLeft(box: ChatOutbox, parts: readonly OutboxPart[]): Promise<number> {
  const fates = await Promise.all(parts.map((part) => box.fateOf(part)));
  const left = parts.filter((part, index) => {
    const fate = fates[index]!;
    return !("refusal" in fate && isOriginalDeleted(part, fate.refusal));
  });
  if (left.length === 0) throw new TdError(400, "Message not found");
  return left.length;
}

interface Fate extends Partial<ForwardOptions> {
  /** For each message. */
  readonly stars?: number;
  readonly topicId?: number;
}

/** The forward itself; resolves with how many messages there were to forward. */
export async function forwardAll(
  account: OutboxOwner,
  fromChatId: number,
  messageIds: readonly number[],
  toChatId: number,
  fate: Fate = {},
): Promise<number> {
  const box = ChatOutbox.of(account, toChatId);
  const sent = await sendAll(entriesOf(account.td, fromChatId, messageIds, fate), (entry, takeRefused) =>
    box.add(entry, undefined, takeRefused),
  );
  return sent.length;
}

/** TDLib takes a hundred ids at a time, in ascending order only. */
function entriesOf(
  { clock }: TdAccount,
  fromChatId: number,
  messageIds: readonly number[],
  { sendCopy = false, removeCaption = false, stars = 0, topicId }: Fate,
): readonly OutboxEntry[] {
  const ids = [...messageIds].sort((a, b) => a - b);
  const forwarded = { fromChatId, sendCopy, removeCaption };
  const entries: OutboxEntry[] = [];
  for (let start = 0; start < ids.length; start += mostPerRequest) {
    const parts = ids
      .slice(start, start + mostPerRequest)
      .map((id) => ({ content: contents.forwarded(fromChatId, id) }));
    entries.push(newEntry(clock, parts, { forwarded, stars, topicId }));
  }
  return entries;
}

/**
 * Gives what is on its way: messages that were deleted meanwhile are left out. Fails with the first refusal, once all
 * were answered.
 */
async function sendAll(
  entries: readonly OutboxEntry[],
  send: (entry: OutboxEntry, takeRefused: TakeRefused) => Promise<boolean>,
): Promise<readonly OutboxPart[]> {
  const parts = entries.flatMap((entry) => entry.parts);
  const refusals: unknown[] = [];
  await Promise.all(entries.map((entry) => send(entry, (error) => refusals.push(error) > 0)));
  if (refusals.length > 0) throw refusals[0];
  const there = parts.filter(
    (part) => part.id !== undefined || entries.some((entry) => entry.parts.includes(part)),
  );
  if (there.length === 0) throw new TdError(400, "Message not found");
  return there;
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
