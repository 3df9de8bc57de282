import type { Message } from "../../../../../protocol/generated/td.ts";
import { forumTopicId } from "../../../../records/forumTopicId.ts";
import { senderId } from "../../../../records/senderId.ts";
import { messageIdStep } from "../../../../tdlib/messageIdStep.ts";
import type { TelegramClock } from "../../../../tdlib/TelegramClock.ts";
import { shownKind } from "../../sending/localContent.ts";
import { hasFailed } from "../hasFailed.ts";
import { isDue } from "../isDue.ts";
import type { OutboxEntry, OutboxPart } from "../OutboxEntry.ts";
import { isCopy, isSameContent } from "./isSameContent.ts";
import type { OwnMessages } from "./OwnMessages.ts";

/** In seconds: nobody writes on two devices so soon after each other. */
const sameMoment = 60;

/** `source` is the message that was forwarded. */
type Likeness = (part: OutboxPart, message: Message, source: Message | undefined, asked: number) => boolean;

/** By what a message is known, the surest first. */
const sure: readonly Likeness[] = [
  ({ content }, message, source) =>
    source ? isForwardOf(source, message) : isSameContent(content, message.content),
  // Pictures of one shape are told apart by their files, as long as these lie where they did. A copy is like anything that
  // was said in the same words.
  ({ content }, message, source) =>
    source ? isCopyOf(source, message) : isSameContent(content, message.content, true),
];

/** It arrived as the program ended, and was put right on another device. */
const wasEdited: Likeness = ({ content }, message, source, asked) =>
  !source &&
  message.edit_date > 0 &&
  message.content["@type"] === shownKind(content) &&
  Math.abs(message.date - asked) < sameMoment;

/**
 * The messages that became of what an earlier run asked for. TDLib can't say what it was asked, so they are compared with
 * what was sent: each part, in its order, gets the oldest one that is like it. `sources` are the messages that were
 * forwarded. Only when all messages are known, one may have been edited: else it may be something else.
 */
export function matchSent(
  clock: TelegramClock,
  asked: readonly OutboxEntry[],
  sources: ReadonlyMap<OutboxPart, Message>,
  own: Pick<OwnMessages, "candidates" | "waited">,
  areAllKnown: boolean,
): ReadonlyMap<OutboxPart, Message> {
  const found = new Map<OutboxPart, Message>();
  // What TDLib still has may have arrived, too: it finds that out by itself, and would be nobody's then.
  const isArrived = ({ sending_state }: Message) => Number(sending_state === undefined);
  const free = [...own.candidates].sort((a, b) => isArrived(a) - isArrived(b) || a.id - b.id);
  const likenesses = areAllKnown ? [...sure, wasEdited] : sure;
  // What was taken back for its name, and went out under another one, differs in nothing else.
  const ways = likenesses.flatMap((isLike) => [true, false].map((isNamed) => ({ isLike, isNamed })));
  for (const { isLike, isNamed } of ways)
    for (const entry of asked)
      for (const part of entry.parts) {
        if (found.has(part)) continue;
        const source = sources.get(part);
        const at = free.findIndex(
          (message) =>
            (!isNamed || isUnderName(entry, message)) &&
            mayBeFrom(clock, entry, message, own.waited(message)) &&
            isInTime(part, message) &&
            isPassedOnLike(entry, source, message) &&
            isLike(part, message, source, entry.date),
        );
        if (at >= 0) found.set(part, free.splice(at, 1)[0]!);
      }
  return found;
}

const isUnderName = ({ sendAs }: OutboxEntry, { sender_id }: Message): boolean =>
  !sendAs || senderId(sendAs) === senderId(sender_id);

/** A forwarded message names its source, and no other does: the user may have said the same. */
function isPassedOnLike({ forwarded }: OutboxEntry, source: Message | undefined, message: Message): boolean {
  const isForwarded = message.forward_info !== undefined;
  if (!forwarded || forwarded.sendCopy) return !isForwarded;
  // What users wrote to themselves may go on as new.
  return isForwarded || source?.chat_id === senderIdOf(source);
}

/** Either may have been put right since, but their date stays. */
function isForwardOf(source: Message, { content, forward_info }: Message): boolean {
  const { date } = source.forward_info ?? source;
  return content["@type"] === source.content["@type"] && forward_info?.date === date;
}

const isCopyOf = (source: Message, { content, forward_info }: Message): boolean =>
  !forward_info && isCopy(source.content, content);

function senderIdOf(message: Message | undefined): number | undefined {
  const { sender_id, is_outgoing } = message ?? {};
  return is_outgoing && sender_id?.["@type"] === "messageSenderUser" ? sender_id.user_id : undefined;
}

/** What was taken back left at once or never: what the user said in the same words later stays. */
function isInTime({ takenBackAt }: OutboxPart, { sending_state, date }: Message): boolean {
  return !takenBackAt || sending_state !== undefined || Math.abs(date - takenBackAt) < sameMoment;
}

/** The id of a message that waited counts for nothing: TDLib gives these anew at each start. */
export const serverIdBefore = ({ after = 0 }: OutboxEntry) => after - (after % messageIdStep);

function mayBeFrom(clock: TelegramClock, entry: OutboxEntry, message: Message, waited: boolean): boolean {
  const { id, topic_id, scheduling_state, sending_state } = message;
  const { topicId, sendDate, after = 0 } = entry;
  // TDLib takes all that Telegram is to send later for a part of "General".
  const isElsewhere = topicId !== undefined && forumTopicId(topic_id) !== topicId;
  if (scheduling_state) return sendDate !== undefined && (!isElsewhere || !sending_state);
  if (isElsewhere || !isDue(entry, clock)) return false;
  // What failed keeps its id: the user may have said the same again since.
  return waited || id > (hasFailed(message) ? after : serverIdBefore(entry));
}
