import { ChatMessage } from "../../../records/ChatMessage.ts";
import { headingKey, type TranscriptEntry } from "./TranscriptEntry.ts";

/** Seconds. */
const longPause = 300;

interface EntryOptions {
  /** The first unread message. */
  readonly dividerId?: number;
  /** What stays the same of a message while it gets its final id. */
  readonly rowKey?: (messageId: number) => number;
  /** Only the rows of these messages are wanted; a row begins with each of both. */
  readonly from?: number;
  readonly to?: number;
}

/** Turns the visible messages, the oldest first, into rows. */
export function buildEntries(
  messages: readonly ChatMessage[],
  { dividerId, rowKey = (id) => id, from = 0, to = messages.length }: EntryOptions = {},
): TranscriptEntry[] {
  const entries: TranscriptEntry[] = [];
  for (let start = from, end = from; start < to; start = end) {
    end = start + 1;
    while (end < to && messages[end]!.id !== dividerId && isAlbum(messages[end - 1]!, messages[end]!)) end++;
    const first = messages[start]!;
    const before = messages[start - 1];
    const messageIds = end - start === 1 ? [first.id] : messages.slice(start, end).map(({ id }) => id);
    const key = `${messageIds.length > 1 ? "album" : "message"}-${messageIds.map(rowKey).join("-")}`;
    const hasUnreadDivider = first.id === dividerId;
    const time = !before || isApart(before, first) ? first.date : undefined;
    if (hasUnreadDivider || time !== undefined)
      entries.push({ key: headingKey(key), above: first.id, hasUnreadDivider, time });
    const isRepeat = end === messages.length && before !== undefined && isSame(before, first);
    entries.push({ key, messageIds, isRepeat });
  }
  return entries;
}

/** Such messages have the time between them, and don't share an album. */
function isApart(last: ChatMessage, next: ChatMessage): boolean {
  return next.date - last.date > longPause || dayOf(last) !== dayOf(next);
}

const dayOf = ({ date }: ChatMessage) => new Date(date * 1000).getDate();

/** Some videos come without a picture, and still belong to the others. */
const isPart = (message: ChatMessage): boolean =>
  !message.isService && (ChatMessage.isAlbumMedia(message) || message.video !== undefined);

function isAlbum(last: ChatMessage, next: ChatMessage): boolean {
  return (
    next.mediaAlbumId !== 0n &&
    next.mediaAlbumId === last.mediaAlbumId &&
    [last, next].every(isPart) &&
    !isApart(last, next) &&
    next.isOutgoing === last.isOutgoing &&
    next.senderId === last.senderId
  );
}

function isSame(a: ChatMessage, b: ChatMessage): boolean {
  if (a.isService || b.isService || a.contentType !== b.contentType) return false;
  if (ChatMessage.isPlainText(a)) return a.text.trim() !== "" && a.text.trim() === b.text.trim();
  return ChatMessage.isPhoto(a) && a.image !== undefined && a.image.id === b.image?.id;
}
