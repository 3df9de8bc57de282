import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import type { MessageContentInput } from "../sending/contents.ts";
import { groupsOf } from "../sending/mediaParts.ts";
import { ChatOutbox, type OutboxOwner } from "./ChatOutbox.ts";
import { deleteMessages } from "./deleteMessages.ts";
import { newEntry } from "./newEntry.ts";
import { notSent } from "./notSent.ts";
import type { OutboxEntry, OutboxPart } from "./OutboxEntry.ts";

export interface Delivery {
  /** How many messages are on their way. */
  readonly count: number;
  /** Resolves when Telegram has answered, with how many it has. Fails when it has none, or when whoever sent them has them back. */
  readonly arrived: Promise<number>;
}

type Where = Partial<
  Pick<OutboxEntry, "isSilent" | "replyTo" | "sendAs" | "storyId" | "threadId" | "topicId">
>;

/**
 * Sends what is written outside its conversation, where nobody would see that it was refused. The chat's outbox has it in
 * the very step of the call. Resolves when TDLib took it, which says nothing of Telegram yet: when that refuses one message,
 * none of them stays in the chat, and whoever wrote them has them again. Once the page is gone, the outbox alone has them.
 */
export async function deliver(
  account: OutboxOwner,
  chatId: number,
  contents: readonly MessageContentInput[],
  stars: number,
  where: Where = {},
): Promise<Delivery> {
  const { td } = account;
  const entries = entriesOf(td, contents, { ...where, stars });
  const parts = entries.flatMap((entry) => entry.parts);
  const box = ChatOutbox.of(account, chatId);
  const taken = entries.map((entry) => box.lend(entry));
  const arrived = Promise.all(parts.map((part) => box.fateOf(part))).then((fates) => {
    const refused = fates.find((fate) => "refusal" in fate);
    if (!refused) return parts.length;
    const others = fates.flatMap((fate) => ("messageId" in fate ? fate.messageId : []));
    if (others.length > 0) deleteMessages(td, chatId, others).catch(() => {});
    throw refused.refusal;
  });
  // Nobody may be waiting any more.
  arrived.catch(() => {});
  const answers = await Promise.all(taken);
  if (entries.some(({ state }, index) => !answers[index] && state === "refused")) await arrived;
  return { count: parts.length, arrived };
}

/** What came back and has no place any more where it was written: it stays in the chat, as all that wasn't sent there. */
export function leaveUnsent(
  account: OutboxOwner,
  chatId: number,
  contents: readonly MessageContentInput[],
  error: unknown,
  where: Where = {},
): void {
  const { td } = account;
  for (const entry of entriesOf(td, contents, where)) ChatOutbox.of(account, chatId).take(entry);
  notSent(td).add({ chatId, error });
}

function entriesOf(
  { clock }: TdAccount,
  contents: readonly MessageContentInput[],
  options: Where & { readonly stars?: number },
): readonly OutboxEntry[] {
  const parts = contents.map((content): OutboxPart => ({ content }));
  const albums = groupsOf(parts, ({ content }) => content["@type"]);
  return albums.map((album) => newEntry(clock, album, options));
}
