import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { Broadcast } from "../../base/Broadcast.ts";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { TDParse } from "../../records/TDParse.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { TdError } from "../../tdlib/TdError.ts";
import type { TdUpdate } from "../../tdlib/TdUpdate.ts";
import { Post } from "../postCard/Post.ts";
import { FeedChannel } from "./FeedChannel.ts";
import type { FeedSource } from "./FeedSource.ts";
import { MergedFeed } from "./MergedFeed.ts";

interface Message {
  readonly id: number;
  readonly date: number;
  readonly album: number;
  readonly isService: boolean;
  text: string;
}

interface Channel {
  readonly id: number;
  /** The oldest first, with those that are deleted by now. */
  readonly all: Message[];
  readonly deleted: Set<number>;
  /** What is older isn't on the disk. */
  diskFrom: number;
}

const toTd = (channel: Channel, { id, date, album, isService, text }: Message) => ({
  "@type": "message",
  id,
  chat_id: channel.id,
  date,
  media_album_id: `${album}`,
  content: isService
    ? { "@type": "messageChatChangeTitle", title: "Another" }
    : { "@type": "messageText", text: { "@type": "formattedText", text, entities: [] } },
});

/** Channels behind a library that answers in any order, and a server that refuses now and then. */
class World extends ChangeNotifier implements FeedSource {
  readonly all: Channel[] = [];
  private readonly answers: (() => void)[] = [];
  private readonly updates = new Broadcast<TdUpdate>();
  private known: number;
  private now = 10_000;
  private isOpen = true;
  private seed: number;
  readonly feed: MergedFeed;
  /** What the server says to everything. */
  refusal: TdError | undefined;
  refusedCount = 0;
  /** In no list. */
  private absent: Channel | undefined;

  constructor(seed: number, count: number) {
    super();
    this.seed = seed * 7919 + 1;
    for (let id = 1; id <= count; id++) {
      const channel: Channel = { id, all: [], deleted: new Set(), diskFrom: 0 };
      this.all.push(channel);
      let date = this.now - this.whole(3000);
      const dates = Array.from({ length: 1 + this.whole(60) }, () => (date -= this.whole(300))).reverse();
      for (const each of dates) this.write(channel, each);
      channel.diskFrom = channel.all.at(-(1 + this.whole(this.whole(2) ? 2 : 60)))?.id ?? 0;
    }
    this.all.sort((a, b) => b.all.at(-1)!.date - a.all.at(-1)!.date);
    this.known = 1 + this.whole(count);
    const td = { query: this.query, updates: this.updates } as unknown as TdAccount;
    this.feed = new MergedFeed(td, this, { has: () => false, addListener: () => ({ dispose() {} }) });
  }

  chance = (share: number) => this.whole(1000) < share * 1000;

  whole(below: number): number {
    this.seed = (this.seed * 48_271) % 2_147_483_647;
    return this.seed % below;
  }

  get channels() {
    const listed = this.all.slice(0, this.known).filter((channel) => channel !== this.absent);
    return listed.map((channel) => ({
      chatId: channel.id,
      lastMessage: TDParse.message(toTd(channel, this.present(channel).at(-1)!) as never),
    }));
  }

  get knownDownTo() {
    return this.all[this.known]?.all.at(-1)?.date;
  }

  list(channel: Channel, isListed: boolean): void {
    this.absent = isListed ? undefined : channel;
    this.notifyListeners();
  }

  loadMore = () =>
    this.answer(() => {
      this.known = Math.min(this.all.length, this.known + 5);
      return true;
    });

  present = (channel: Channel) => channel.all.filter(({ id }) => !channel.deleted.has(id));

  /** Lets something happen: an answer arrives, or channels get or lose posts. */
  step(): void {
    const channel = this.all[this.whole(this.known)]!;
    const what = this.whole(20);
    if (this.chance(0.03)) this.turn();
    if (what < 12) this.answers.splice(this.whole(this.answers.length || 1), 1)[0]?.();
    else if (what < 15) this.publish(channel, 0);
    else if (what < 16) this.publish(channel, 1 + this.whole(30));
    else if (what < 17) this.delete(channel);
    else if (what < 18) this.feed.showNew();
    else this.feed.loadMore();
  }

  /** The reader leaves, or comes back to the top or to where they were. */
  private turn(): void {
    if (this.isOpen) this.feed.close();
    else this.feed.open({ isReturning: this.chance(0.5) });
    this.isOpen = !this.isOpen;
  }

  async settle(): Promise<void> {
    if (!this.isOpen) this.turn();
    await this.answerAll();
  }

  async answerAll(): Promise<void> {
    for (let quiet = 0; quiet < 3; quiet++) {
      await vi.advanceTimersByTimeAsync(300);
      if (this.answers.length > 0) quiet = -1;
      for (const answer of this.answers.splice(0)) answer();
      const ready = { "@type": "connectionStateReady" };
      if (quiet === 0) this.tell({ "@type": "updateConnectionState", state: ready });
    }
  }

  /** All posts as they should stand. */
  expected(): string[] {
    const posts = this.all.flatMap((channel) => {
      let lowest = Number.POSITIVE_INFINITY;
      const placed = channel.all.toReversed().map((message) => {
        lowest = Math.min(lowest, message.date);
        return { ...message, date: lowest, chatId: channel.id };
      });
      const shown = placed.filter(({ id, isService }) => !isService && !channel.deleted.has(id));
      // An album stands where its first picture does.
      return shown.filter(({ album }, at) => album === 0 || shown[at + 1]?.album !== album);
    });
    posts.sort((a, b) => b.date - a.date || b.chatId - a.chatId || b.id - a.id);
    return posts.map(({ chatId, id, album, text }) => `${chatId}:${album ? `album${album}` : id} ${text}`);
  }

  private write(channel: Channel, date: number): Message {
    const before = channel.all.at(-1);
    const goesOn = before && before.album > 0 && this.chance(0.6);
    const message = {
      id: (before?.id ?? 0) + 1 + this.whole(3),
      // Now and then a clock goes wrong.
      date: goesOn ? before.date : this.chance(0.05) ? date - 400 : date,
      album: goesOn ? before.album : this.chance(0.2) ? channel.id * 1000 + channel.all.length + 1 : 0,
      isService: false,
    };
    const isService = message.album === 0 && this.chance(0.1);
    channel.all.push({ ...message, isService, text: "" });
    return channel.all.at(-1)!;
  }

  publish(channel: Channel, skipped: number): void {
    this.now += 5;
    if (skipped > 0) {
      // Of changes meanwhile the library doesn't tell either.
      this.removeOne(channel);
      channel.all[this.whole(channel.all.length)]!.text = `edited ${this.now}`;
    }
    for (let count = 0; count < skipped; count++) this.write(channel, this.now);
    const message = toTd(channel, this.write(channel, this.now));
    const { id } = channel;
    if (skipped > 0) {
      channel.diskFrom = message.id;
      this.tell({ "@type": "updateChatLastMessage", chat_id: id, positions: [] });
      this.tell({ "@type": "zelkMessagesSkipped", chat_id: id, next_message_id: message.id });
    }
    this.tell({ "@type": "updateNewMessage", message });
    this.tell({ "@type": "updateChatLastMessage", chat_id: id, last_message: message, positions: [] });
  }

  private delete(channel: Channel): void {
    const id = this.removeOne(channel);
    if (id === undefined) return;
    this.tell({
      "@type": "updateDeleteMessages",
      chat_id: channel.id,
      message_ids: [id],
      is_permanent: true,
      from_cache: false,
    });
  }

  private removeOne(channel: Channel): number | undefined {
    const { id, date } = channel.all[this.whole(channel.all.length)]!;
    // One that lowered the dates of others leaves them as they are only where it was seen.
    const lowers = channel.all.some((other) => other.id < id && other.date > date);
    // The newest one is known from the chat itself.
    if (lowers || id === channel.all.at(-1)!.id || this.present(channel).length < 2) return undefined;
    channel.deleted.add(id);
    return id;
  }

  private tell(update: object): void {
    this.updates.add(update as TdUpdate);
  }

  private readonly query = (request: {
    chat_id: number;
    from_message_id: number;
    limit: number;
    only_local: boolean;
  }) => {
    const channel = this.all.find(({ id }) => id === request.chat_id)!;
    return this.answer(() => {
      if (!request.only_local && this.refusal) {
        this.refusedCount += 1;
        throw this.refusal;
      }
      if (!request.only_local && this.chance(0.1)) throw new TdError(500, "No connection");
      const from = request.only_local ? channel.diskFrom : 0;
      const older = this.present(channel).filter(({ id }) => id >= from && id < request.from_message_id);
      const page = older.slice(-(1 + this.whole(request.limit))).reverse();
      if (!request.only_local && page.length > 0) channel.diskFrom = page.at(-1)!.id;
      return { "@type": "messages", messages: page.map((message) => toTd(channel, message)) };
    });
  };

  private answer<T>(make: () => T): Promise<T> {
    return new Promise((resolve, reject) => {
      // What an answer holds is decided long before it arrives.
      let result: T;
      try {
        result = make();
      } catch (error) {
        this.answers.push(() => reject(error));
        return;
      }
      this.answers.push(() => resolve(result));
    });
  }
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it.each(Array.from({ length: 12 }, (_, seed) => seed))(
  "nothing is missing, double or out of order: %i",
  async (seed) => {
    const world = new World(seed, 25);
    const { feed } = world;
    const keys = () => feed.posts.map(Post.key);
    feed.open();
    for (let step = 0; step < 400; step++) {
      world.step();
      if (step % 3 === 0) await vi.advanceTimersByTimeAsync(20);
      expect(new Set(keys()).size).toBe(keys().length);
    }
    await world.settle();
    feed.showNew();
    await world.settle();
    const expected = world.expected();
    const shown = feed.posts.map((post) => `${Post.key(post)} ${post.messages[0]!.text}`);
    expect(shown.length).toBeGreaterThanOrEqual(Math.min(20, expected.length));
    expect(shown).toEqual(expected.slice(0, shown.length));
  },
);

it("goes on with a channel that is in no list for a moment, and forgets one that was left", async () => {
  const world = new World(5, 4);
  const { feed } = world;
  feed.open();
  await world.settle();
  const before = world.expected();
  const channel = world.all[0]!;
  for (let count = 0; count < 5; count++) world.publish(channel, 0);
  world.list(channel, false);
  await vi.advanceTimersByTimeAsync(20);
  world.list(channel, true);
  await world.answerAll();
  expect(feed.newCount).toBeGreaterThan(1);
  expect(feed.newCount).toBe(world.expected().length - before.length);

  world.list(channel, false);
  await vi.advanceTimersByTimeAsync(2000);
  expect(feed.posts.filter(({ chatId }) => chatId === channel.id)).toEqual([]);
});

it("leaves Telegram alone for as long as it wants that, however many channels there are", {
  timeout: 20_000,
}, async () => {
  const world = new World(3, 8);
  const { feed } = world;
  for (const channel of world.all) channel.diskFrom = channel.all.at(-1)!.id;
  world.refusal = new TdError(429, "Too Many Requests: retry after 60");
  feed.open();
  await world.answerAll();
  expect(feed.state).toBe("failed");
  const { refusedCount } = world;
  expect(refusedCount).toBeLessThanOrEqual(4);
  feed.retry();
  await world.answerAll();
  expect([feed.state, world.refusedCount]).toEqual(["failed", refusedCount]);
  world.refusal = undefined;
  // Where there are other posts, nobody sees that some are missing.
  await vi.advanceTimersByTimeAsync(61_000);
  expect(feed.state).toBe("loading");
  await world.answerAll();
  expect(feed.state).not.toBe("failed");
});

it("counts what TDLib skipped while nobody reads", async () => {
  const world = new World(5, 4);
  world.feed.open();
  await world.settle();
  const keys = () => world.expected().map((post) => post.split(" ")[0]);
  const before = keys();
  world.feed.close();
  for (const skipped of [0, 70, 0, 30]) world.publish(world.all[0]!, skipped);
  await world.answerAll();
  expect(world.feed.newCount).toBe(keys().filter((key) => !before.includes(key)).length);
});

it("keeps only the newest message of a channel while nobody reads, and still counts", () => {
  const channel = new FeedChannel(1, ({ text }) => text === "hidden");
  const publish = (id: number, { album = 0n, text = "" } = {}) =>
    channel.takeNext({ id, date: id, text, mediaAlbumId: album } as ChatMessage);
  for (const id of [1, 2]) publish(id);
  channel.showNew();
  channel.rest();
  for (const id of [3, 4]) publish(id);
  for (const id of [5, 6, 7]) publish(id, { album: 9n });
  publish(8, { text: "hidden" });
  publish(9);
  channel.remove([4]);
  expect([channel.missedCount, channel.posts.map(({ position }) => position.messageId)]).toEqual([
    3,
    [9, 2, 1],
  ]);
  expect(channel.gap).toBeUndefined();
  channel.wake();
  expect(channel.gap).toMatchObject({ from: 9 });
});
