import { sameData } from "../../base/sameData.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { Post } from "../postCard/Post.ts";
import type { FeedPosition } from "./FeedPosition.ts";

interface Entry {
  message: ChatMessage;
  /** The message's own date, or that of a newer message if that is lower: within a channel the id decides. */
  date: number;
}

/** Where certain knowledge ends: further down messages may be missing, and known ones may be others by now. */
export interface Gap {
  /** The message above it. */
  from: number;
  /** Its date: nothing in the gap is newer. */
  date: number;
  /** Who can fill it: what the library has on the disk is asked for first. */
  next: "disk" | "server";
  /** "failed": not to be asked for again by itself. */
  state: "idle" | "asking" | "failed";
}

export interface FeedPost extends Post {
  readonly position: FeedPosition;
  readonly isNew: boolean;
}

/** What is known of one channel's history. */
export class FeedChannel {
  /** The newest first. */
  private entries: Entry[] = [];
  /** Absent when all of the history is known. */
  private end: Gap | undefined;
  private readonly deleted = new Set<number>();
  private built: readonly FeedPost[] | undefined;
  private last: readonly FeedPost[] = [];
  private newestId = 0;
  /** What comes after it waits until the reader wants to see what is new. */
  private seenId = 0;
  /** While nobody reads, and only then: the new messages, of which the newest one alone is kept. */
  private missed: Map<number, { readonly album: bigint; readonly isShown: boolean }> | undefined;
  /** What TDLib skipped meanwhile has to be counted. */
  private uncounted: Gap | undefined;
  /** It came when the feed was there already, and is shown once it reaches as far down. */
  isLate = false;

  constructor(
    readonly chatId: number,
    private readonly isHidden: (message: ChatMessage) => boolean,
  ) {}

  /** What is to be asked for, as far as somebody wants to see or count it. */
  get gap(): Gap | undefined {
    return this.missed ? this.uncounted : this.end;
  }

  positionOf({ date, from }: Gap): FeedPosition {
    return { date, chatId: this.chatId, messageId: from };
  }

  /** Complete posts, the newest first. */
  get posts(): readonly FeedPost[] {
    this.built ??= this.build();
    return this.built;
  }

  /** While nobody reads: how many posts they haven't seen. */
  get missedCount(): number {
    const posts = new Map<number | bigint, boolean>();
    for (const [id, { album, isShown }] of this.missed ?? []) {
      const post = album || id;
      posts.set(post, isShown && posts.get(post) !== false);
    }
    return [...posts.values()].filter(Boolean).length;
  }

  /** Nobody reads any more. */
  rest(): void {
    if (this.missed) return;
    this.missed = new Map();
    this.count(this.entries.map(({ message }) => message));
  }

  wake(): void {
    this.missed = undefined;
    this.uncounted = undefined;
  }

  /** The newest message at the time when the channel became known. */
  begin(message: ChatMessage): void {
    if (this.newestId > 0) return;
    this.seenId = message.id;
    this.put([message]);
    this.openGap(message.id);
  }

  /** TDLib skipped messages before this one, which comes next, and told of no change or deletion either. */
  skipTo(nextId: number): void {
    if (this.newestId === 0 || nextId <= this.newestId) return;
    this.openGap(nextId);
    if (this.missed) this.uncounted = { ...this.end! };
  }

  /** The next new message. */
  takeNext(message: ChatMessage): void {
    if (this.newestId === 0) this.begin(message);
    else if (this.missed) this.miss(message, this.missed);
    else this.put([message]);
  }

  private miss(message: ChatMessage, missed: ReadonlyMap<number, unknown>): void {
    if (message.id > this.newestId) {
      // What is dropped here is asked for when somebody reads again.
      if (missed.has(this.newestId)) this.entries.shift();
      this.put([message]);
      this.openGap(message.id);
    }
    this.count([message]);
  }

  /** An answer for a gap; true when it brought something. */
  fill(gap: Gap, page: readonly ChatMessage[]): boolean {
    const older = page.filter(({ id }) => id < gap.from);
    if (older.length === 0) return false;
    const oldest = Math.min(...older.map(({ id }) => id));
    const found = new Set(older.map(({ id }) => id));
    // What the page lacks was deleted.
    const isGone = (id: number) => id < gap.from && id >= oldest && !found.has(id);
    if (gap === this.end) {
      this.entries = this.entries.filter(({ message }) => !isGone(message.id));
      this.put(older);
    } else if (gap === this.uncounted) {
      for (const id of this.missed?.keys() ?? []) if (isGone(id)) this.missed?.delete(id);
      this.count(older);
      if (oldest <= this.seenId) this.uncounted = undefined;
    }
    gap.from = oldest;
    gap.next = "disk";
    this.lowerDates();
    return true;
  }

  /** There is nothing in it. */
  close(gap: Gap): void {
    if (gap === this.uncounted) this.uncounted = undefined;
    if (gap !== this.end) return;
    this.end = undefined;
    this.entries = this.entries.filter(({ message }) => message.id >= gap.from);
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
      this.missed?.delete(id);
    }
    this.entries = this.entries.filter(({ message }) => !this.deleted.has(message.id));
    this.built = undefined;
  }

  clear(): void {
    this.remove(this.entries.map(({ message }) => message.id));
    this.missed?.clear();
    this.uncounted = undefined;
    this.end = undefined;
  }

  showNew(): void {
    this.seenId = this.newestId;
    this.built = undefined;
  }

  /** What is hidden is something else now. */
  judgeAnew(): void {
    this.built = undefined;
  }

  private openGap(from: number): void {
    // It gets its date from the message above.
    this.end = { from, date: Number.POSITIVE_INFINITY, next: "disk", state: "idle" };
    this.lowerDates();
  }

  private put(messages: readonly ChatMessage[]): void {
    const entries = new Map(this.entries.map((entry) => [entry.message.id, entry]));
    for (const message of messages) {
      const { id, date } = message;
      this.newestId = Math.max(this.newestId, id);
      const old = entries.get(id)?.message;
      if (!this.deleted.has(id))
        entries.set(id, { message: old && sameData(old, message) ? old : message, date });
    }
    this.entries = [...entries.values()].sort((a, b) => b.message.id - a.message.id);
    this.lowerDates();
  }

  private count(messages: readonly ChatMessage[]): void {
    for (const message of messages) {
      const isShown = isPublished(message) && !this.isHidden(message);
      if (this.isNews(message) && !this.deleted.has(message.id))
        this.missed?.set(message.id, { album: message.mediaAlbumId, isShown });
    }
  }

  /** The user's own posts aren't news to them. */
  private isNews({ id, isOutgoing }: ChatMessage): boolean {
    return id > this.seenId && !isOutgoing;
  }

  private lowerDates(): void {
    const { end } = this;
    let lowest = Number.POSITIVE_INFINITY;
    for (const entry of this.entries) {
      if (end && entry.message.id < end.from) lowest = Math.min(lowest, end.date);
      entry.date = Math.min(entry.date, lowest);
      lowest = entry.date;
      if (end && entry.message.id >= end.from) end.date = Math.min(end.date, lowest);
    }
    this.built = undefined;
  }

  private build(): readonly FeedPost[] {
    const before = new Map(this.last.map((post) => [post.messages[0]!.id, post]));
    const posts: FeedPost[] = [];
    for (let start = 0; start < this.entries.length; ) {
      const album = this.entries[start]!.message.mediaAlbumId;
      let end = start + 1;
      while (album !== 0n && this.entries[end]?.message.mediaAlbumId === album) end += 1;
      const parts = this.entries.slice(start, end).reverse();
      start = end;
      const messages = parts.map(({ message }) => message);
      const old = before.get(messages[0]!.id);
      // More of an album may be in the gap: it stays as it was, or away.
      const isOpen = album !== 0n && messages.some(({ id }) => id === this.end?.from);
      const shown = isOpen ? old?.messages : messages;
      if (shown?.every((message) => isPublished(message) && !this.isHidden(message)))
        posts.push(this.postOf(shown, parts[0]!.date, old));
    }
    this.last = posts;
    return posts;
  }

  /** The same object as before when nothing about it changed, so that its card needn't be drawn again. */
  private postOf(messages: readonly ChatMessage[], date: number, old?: FeedPost): FeedPost {
    const isNew = messages.every((message) => this.isNews(message));
    const isSame =
      old?.position.date === date &&
      old.isNew === isNew &&
      old.messages.length === messages.length &&
      old.messages.every((other, index) => other === messages[index]);
    if (isSame) return old;
    const { chatId } = this;
    return { chatId, messages, isNew, position: { date, chatId, messageId: messages[0]!.id } };
  }
}

function isPublished({ isService, isSending, isFailed }: ChatMessage): boolean {
  return !isService && !isSending && !isFailed;
}
