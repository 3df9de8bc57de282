import { ChatMessage } from "../../../records/ChatMessage.ts";
import { headingKey, type TranscriptEntry } from "./TranscriptEntry.ts";

/** Messages further apart than this have the time between them, and don't share an album. */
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
    while (
      end < messages.length &&
      messages[end]!.id !== dividerId &&
      isAlbum(messages[end - 1]!, messages[end]!)
    )
      end++;
    const first = messages[start]!;
    const before = messages[start - 1];
    const messageIds = end - start === 1 ? [first.id] : messages.slice(start, end).map(({ id }) => id);
    const key = `${messageIds.length > 1 ? "album" : "message"}-${messageIds.map(rowKey).join("-")}`;
    const hasUnreadDivider = first.id === dividerId;
    const isLater = !before || first.date - before.date > longPause || isOtherDay(before.date, first.date);
    const time = isLater ? first.date : undefined;
    if (hasUnreadDivider || time !== undefined)
      entries.push({ key: headingKey(key), above: first.id, hasUnreadDivider, time });
    const isRepeat = end === messages.length && before !== undefined && isSame(before, first);
    entries.push({ key, messageIds, isRepeat });
  }
  return entries;
}

/** Of two times that lie close together. */
function isOtherDay(before: number, after: number): boolean {
  return new Date(before * 1000).getDate() !== new Date(after * 1000).getDate();
}

function isAlbum(last: ChatMessage, next: ChatMessage): boolean {
  return (
    next.mediaAlbumId !== 0n &&
    next.mediaAlbumId === last.mediaAlbumId &&
    [last, next].every((message) => !message.isService && ChatMessage.isAlbumMedia(message)) &&
    next.date - last.date <= longPause &&
    next.isOutgoing === last.isOutgoing &&
    next.senderId === last.senderId
  );
}

function isSame(a: ChatMessage, b: ChatMessage): boolean {
  if (a.isService || b.isService || a.contentType !== b.contentType) return false;
  if (ChatMessage.isPlainText(a)) return a.text.trim() !== "" && a.text.trim() === b.text.trim();
  return ChatMessage.isPhoto(a) && a.image !== undefined && a.image.id === b.image?.id;
}
