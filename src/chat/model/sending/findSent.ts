import type { Message } from "../../../../protocol/generated/td.ts";
import { forumTopicId } from "../../../records/forumTopicId.ts";
import { messageIdStep } from "../../../tdlib/messageIdStep.ts";
import type { TdAccount } from "../../../tdlib/TdAccount.ts";
import { isDue } from "./isDue.ts";
import { isCopy, isSameContent } from "./isSameContent.ts";
import { shownKind } from "./localContent.ts";
import { messagesAfter } from "./messagesAfter.ts";
import type { OutboxEntry, OutboxPart } from "./OutboxEntry.ts";

/** In seconds: nobody writes on two devices so soon after each other. */
const sameMoment = 60;

type Likeness = (part: OutboxPart, message: Message, asked: number) => boolean;

/** By what a message is known, the surest first. */
const likenesses: readonly Likeness[] = [
  ({ content }, message) => isSameContent(content, message.content),
  // Pictures of one shape are told apart by their files, as long as these lie where they did.
  ({ content }, message) => isSameContent(content, message.content, true),
  // It arrived as the program ended, and was put right on another device.
  ({ content }, message, asked) =>
    message.edit_date > 0 &&
    message.content["@type"] === shownKind(content) &&
    Math.abs(message.date - asked) < sameMoment,
];

/**
 * The messages that became of what an earlier run asked for. TDLib can't say what it was asked: its messages are
 * compared with what was sent. `arrived` are those known to be something else.
 */
export async function findSent(
  td: TdAccount,
  chatId: number,
  asked: readonly OutboxEntry[],
  arrived: readonly number[],
): Promise<ReadonlyMap<OutboxPart, Message>> {
  if (asked.length === 0) return new Map();
  await td.query({ "@type": "getChat", chat_id: chatId });
  const sources = await sourcesOf(td, asked);
  const later = asked.some(({ sendDate }) => sendDate !== undefined) ? await scheduledIn(td, chatId) : [];
  const find = (messages: readonly Message[]) => {
    const own = [...messages, ...later].filter((one) => one.is_outgoing && !arrived.includes(one.id));
    return match(td, asked, sources, own);
  };
  const due = asked.filter((entry) => isDue(entry, td.clock));
  if (due.length === 0) return find([]);
  const after = Math.min(...due.map(serverIdBefore));
  const local = await messagesAfter(td, chatId, after, true);
  const found = find(local.messages);
  // What waits for a line is all on the disk. Of what arrived, only Telegram may know.
  const isAll = asked.every(({ parts }) => parts.every((part) => found.has(part)));
  return local.isComplete || isAll ? found : find((await messagesAfter(td, chatId, after, false)).messages);
}

/** The messages that were forwarded, by which their copies are known. */
async function sourcesOf(
  td: TdAccount,
  asked: readonly OutboxEntry[],
): Promise<ReadonlyMap<OutboxPart, Message>> {
  const sources = new Map<OutboxPart, Message>();
  for (const part of asked.flatMap(({ parts }) => parts)) {
    if (part.content["@type"] !== "inputMessageForwarded") continue;
    const { from_chat_id: chat_id, message_id } = part.content;
    const message = await td.ask({ "@type": "getMessage", chat_id, message_id });
    if (message) sources.set(part, message);
  }
  return sources;
}

async function scheduledIn(td: TdAccount, chat_id: number): Promise<readonly Message[]> {
  const { messages } = await td.query({ "@type": "getChatScheduledMessages", chat_id });
  return messages.filter((message) => message !== null);
}

/** Each part, in its order, gets the oldest message that is like it. */
function match(
  td: TdAccount,
  asked: readonly OutboxEntry[],
  sources: ReadonlyMap<OutboxPart, Message>,
  messages: readonly Message[],
): ReadonlyMap<OutboxPart, Message> {
  const found = new Map<OutboxPart, Message>();
  const free = [...messages].sort((a, b) => a.id - b.id);
  for (const isLike of likenesses)
    for (const entry of asked)
      for (const part of entry.parts) {
        if (found.has(part)) continue;
        const source = sources.get(part);
        const at = free.findIndex(
          (message) =>
            mayBeFrom(td, entry, message) &&
            isPassedOnLike(entry, source, message) &&
            (source ? isCopy(source.content, message.content) : isLike(part, message, entry.date)),
        );
        if (at >= 0) found.set(part, free.splice(at, 1)[0]!);
      }
  return found;
}

/** A forwarded message names its source, and no other does: the user may have said the same. */
function isPassedOnLike({ forwarded }: OutboxEntry, source: Message | undefined, message: Message): boolean {
  const isForwarded = message.forward_info !== undefined;
  if (!forwarded || forwarded.sendCopy) return !isForwarded;
  // What users wrote to themselves may go on as new.
  return isForwarded || source?.chat_id === senderIdOf(source);
}

function senderIdOf(message: Message | undefined): number | undefined {
  const { sender_id, is_outgoing } = message ?? {};
  return is_outgoing && sender_id?.["@type"] === "messageSenderUser" ? sender_id.user_id : undefined;
}

/** The id of a message that waited counts for nothing: TDLib gives these anew at each start. */
const serverIdBefore = ({ after = 0 }: OutboxEntry) => after - (after % messageIdStep);

function mayBeFrom(
  { clock }: TdAccount,
  entry: OutboxEntry,
  { id, topic_id, scheduling_state, sending_state }: Message,
): boolean {
  const { topicId, sendDate, after = 0 } = entry;
  if (topicId !== undefined && forumTopicId(topic_id) !== topicId) return false;
  if (scheduling_state) return sendDate !== undefined;
  // What failed keeps its id: the user may have said the same again since.
  const hasFailed = sending_state?.["@type"] === "messageSendingStateFailed";
  return isDue(entry, clock) && id > (hasFailed ? after : serverIdBefore(entry));
}
