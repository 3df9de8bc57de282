import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { Post } from "../postCard/Post.ts";
import type { FeedPosition } from "./FeedPosition.ts";

interface Entry {
  message: ChatMessage;
  /** The message's own date, or that of a newer message if that is lower: within a channel the id decides. */
  date: number;
  /** It waits until the reader wants to see what is new. */
  isNew: boolean;
}

/** Messages that may exist between two known ones, or below all. */
export interface Gap {
  /** The oldest known message above. */
  from: number;
  /** Its date: nothing in the gap is newer. */
  date: number;
  /** The newest known message below; 0 when there is none. */
  readonly to: number;
  /** Who can fill it: what the library has on the disk is asked for first. */
  next: "disk" | "server";
  /** "failed": not to be asked for again by itself. */
  state: "idle" | "asking" | "failed";
}

export interface FeedPost extends Post {
  readonly position: FeedPosition;
  readonly isNew: boolean;
}

/** What is known of one channel's history, with its gaps. */
export class FeedChannel {
  /** The newest first. */
  private entries: Entry[] = [];
  /** The highest first. */
  private openGaps: Gap[] = [];
  private readonly deleted = new Set<number>();
  private built: readonly FeedPost[] | undefined;
  private newestId = 0;
  /** The newest message of when the reader left; undefined while there is one. */
  private leftAt: number | undefined;
  /** Posts that came since then, by their first message. */
  private readonly missed = new Set<number>();
  private lastAlbum = 0n;
  /** It came when the feed was there already, and is shown once it reaches as far down. */
  isLate = false;

  constructor(
    readonly chatId: number,
    private readonly isHidden: (message: ChatMessage) => boolean,
  ) {}

  get gaps(): readonly Gap[] {
    return this.openGaps;
  }

  positionOf({ date, from }: Gap): FeedPosition {
    return { date, chatId: this.chatId, messageId: from };
  }

  /** Complete posts, the newest first. */
  get posts(): readonly FeedPost[] {
    this.built ??= this.build();
    return this.built;
  }

  /** How many posts the reader hasn't seen. */
  get newCount(): number {
    const { leftAt = Number.POSITIVE_INFINITY } = this;
    const known = this.posts.filter(({ isNew, position }) => isNew && position.messageId <= leftAt);
    return known.length + this.missed.size;
  }

  /** Nobody reads: of all that comes from now on, only the newest message is kept. */
  rest(): void {
    this.leftAt ??= this.newestId;
  }

  wake(): void {
    this.leftAt = undefined;
    this.missed.clear();
  }

  /** The newest message that the library tells of; it may have skipped those before. */
  takeLatest(message: ChatMessage, isNew: boolean): void {
    const { id, date } = message;
    if (id <= this.newestId) return;
    this.openGaps.unshift({ from: id, date, to: this.newestId, next: "disk", state: "idle" });
    // The first one is only the first that is known.
    this.add([message], isNew && this.newestId > 0);
  }

  /** A message that follows directly on the newest one. */
  takeNext(message: ChatMessage, isNew: boolean): void {
    if (this.newestId === 0) this.takeLatest(message, isNew);
    else this.add([message], isNew);
  }

  /** An answer for the gap; true when it brought something. */
  fill(gap: Gap, page: readonly ChatMessage[]): boolean {
    const older = page.filter(({ id }) => id < gap.from);
    if (older.length === 0) return false;
    const found = older.filter(({ id }) => id > gap.to);
    const oldest = Math.min(...older.map(({ id }) => id));
    const isNew = gap.to > 0 && (this.entries.find(({ message }) => message.id === gap.from)?.isNew ?? true);
    this.add(found, isNew);
    if (oldest <= gap.to) this.close(gap);
    else {
      gap.from = oldest;
      gap.next = "disk";
      this.lowerDates();
    }
    return true;
  }

  /** There is nothing in it. */
  close(gap: Gap): void {
    this.openGaps = this.openGaps.filter((other) => other !== gap);
    this.built = undefined;
  }

  /** False when the message isn't known. */
  change(id: number, change: (message: ChatMessage) => ChatMessage): boolean {
    const entry = this.entries.find(({ message }) => message.id === id);
    if (!entry) return false;
    entry.message = change(entry.message);
    this.built = undefined;
    return true;
  }

  /** They stay away, also when an answer that is under way still brings them. */
  remove(ids: readonly number[]): void {
    for (const id of ids) {
      this.deleted.add(id);
      this.missed.delete(id);
    }
    this.entries = this.entries.filter(({ message }) => !this.deleted.has(message.id));
    this.built = undefined;
  }

  clear(): void {
    this.remove(this.entries.map(({ message }) => message.id));
    this.openGaps = [];
  }

  showNew(): void {
    for (const entry of this.entries) entry.isNew = false;
    this.built = undefined;
  }

  /** What is hidden is something else now. */
  judgeAnew(): void {
    this.built = undefined;
  }

  private add(messages: readonly ChatMessage[], isNew: boolean): void {
    const known = new Set(this.entries.map(({ message }) => message.id));
    const added = messages.filter(({ id }) => !known.has(id) && !this.deleted.has(id));
    this.newestId = Math.max(this.newestId, ...messages.map(({ id }) => id));
    this.entries.push(...added.map((message) => ({ message, date: message.date, isNew })));
    this.entries.sort((a, b) => b.message.id - a.message.id);
    if (this.leftAt !== undefined) this.dropMissed(this.leftAt);
    this.lowerDates();
  }

  /** The gap that they leave is filled when somebody reads again. */
  private dropMissed(leftAt: number): void {
    const end = this.entries.findIndex(({ message }) => message.id <= leftAt);
    const [newest, ...others] = this.entries.slice(0, end < 0 ? undefined : end);
    if (!newest) return;
    const { id, date, mediaAlbumId } = newest.message;
    const isCounted = newest.isNew && isPublished(newest.message) && !this.isHidden(newest.message);
    if (isCounted && (mediaAlbumId === 0n || mediaAlbumId !== this.lastAlbum)) this.missed.add(id);
    this.lastAlbum = mediaAlbumId;
    if (others.length === 0) return;
    this.entries = [newest, ...this.entries.slice(others.length + 1)];
    const below = this.openGaps.filter(({ from }) => from <= leftAt);
    this.openGaps = [{ from: id, date, to: leftAt, next: "disk", state: "idle" }, ...below];
  }

  private lowerDates(): void {
    let lowest = Number.POSITIVE_INFINITY;
    const gaps = [...this.openGaps];
    const passGaps = (downTo: number) => {
      while (gaps[0] && gaps[0].from > downTo) {
        const gap = gaps.shift()!;
        gap.date = Math.min(gap.date, lowest);
        lowest = gap.date;
      }
    };
    for (const entry of this.entries) {
      passGaps(entry.message.id);
      entry.date = Math.min(entry.date, lowest);
      lowest = entry.date;
    }
    passGaps(0);
    this.built = undefined;
  }

  private build(): readonly FeedPost[] {
    const before = new Map(this.last.map((post) => [post.messages[0]!.id, post]));
    const ends = new Set(this.openGaps.map(({ from }) => from));
    const posts: FeedPost[] = [];
    for (let start = 0; start < this.entries.length; ) {
      const album = this.entries[start]!.message.mediaAlbumId;
      let end = start + 1;
      while (album !== 0n && this.entries[end]?.message.mediaAlbumId === album) end += 1;
      const parts = this.entries.slice(start, end).reverse();
      start = end;
      // More of the album may be in the gap.
      if (album !== 0n && parts.some(({ message }) => ends.has(message.id))) continue;
      const messages = parts.map(({ message }) => message);
      if (messages.some((message) => !isPublished(message) || this.isHidden(message))) continue;
      posts.push(this.postOf(messages, parts, before.get(messages[0]!.id)));
    }
    this.last = posts;
    return posts;
  }

  private last: readonly FeedPost[] = [];

  /** The same object as before when nothing about it changed, so that its card needn't be drawn again. */
  private postOf(messages: readonly ChatMessage[], parts: readonly Entry[], old?: FeedPost): FeedPost {
    const { message, date } = parts[0]!;
    const isNew = parts.every((part) => part.isNew);
    const isSame =
      old?.position.date === date &&
      old.isNew === isNew &&
      old.messages.length === messages.length &&
      old.messages.every((other, index) => other === messages[index]);
    if (isSame) return old;
    const { chatId } = this;
    return { chatId, messages, isNew, position: { date, chatId, messageId: message.id } };
  }
}

function isPublished({ isService, isSending, isFailed }: ChatMessage): boolean {
  return !isService && !isSending && !isFailed;
}
