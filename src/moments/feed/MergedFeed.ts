import type * as td from "../../../protocol/generated/td.ts";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { type Disposable, DisposableStore } from "../../base/Disposable.ts";
import { emptyList } from "../../base/emptyList.ts";
import { FrameTask } from "../../base/FrameTask.ts";
import { startWait } from "../../base/passedTime.ts";
import type { UnwantedMessages } from "../../people/UnwantedMessages.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { messageChanges } from "../../records/messageChanges.ts";
import { TDParse } from "../../records/TDParse.ts";
import { chatHistory } from "../../tdlib/chatHistory.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { TdError } from "../../tdlib/TdError.ts";
import { handle, type TdHandlers } from "../../tdlib/TdHandlers.ts";
import type { TdUpdate } from "../../tdlib/TdUpdate.ts";
import { FeedChannel, type FeedPost, type Gap } from "./FeedChannel.ts";
import { FeedPosition } from "./FeedPosition.ts";
import type { FeedSource } from "./FeedSource.ts";

const pageSize = 20;
const mostServerRequests = 4;
/** At the start the first posts wait this long for the list of chats, so that they needn't move apart at once. */
const patience = 200;
/** A channel that goes into the archive or out of it may be in no list for a moment. */
const leaveMs = 1000;

export type FeedState = "loading" | "idle" | "failed" | "complete";

interface OpenGap {
  readonly channel: FeedChannel;
  readonly gap: Gap;
  readonly position: FeedPosition;
}

/**
 * The posts of many channels, the newest first. Each channel's newest message is known from its chat; with that it can
 * be told which channels can have something among the next posts, and only those are asked. Posts of a channel that
 * waits for the server slip in between later.
 */
export class MergedFeed extends ChangeNotifier {
  /** What there is to read. */
  posts: readonly FeedPost[] = emptyList;
  /** Posts that arrived since the reader last saw the top. */
  newCount = 0;
  state: FeedState = "loading";
  /** Why posts are missing. */
  error: unknown;

  private readonly channels = new Map<number, FeedChannel>();
  /** All complete posts, in their order. */
  private sorted: readonly FeedPost[] = emptyList;
  private readonly changed = new Set<FeedChannel>();
  private wanted = 0;
  /** The last post that was shown: the list never gets shorter again. */
  private floor: FeedPosition | undefined;
  private serverRequests = 0;
  private sourceState: "idle" | "asking" | "failed" = "idle";
  private isPatient = false;
  private leaving: ReturnType<typeof setTimeout> | undefined;
  /** Until Telegram may be asked again. */
  private pause: Disposable | undefined;
  private isLookingAgain = false;
  private readonly updating = new FrameTask(() => this.update());
  private readonly connections = new DisposableStore();

  constructor(
    private readonly td: TdAccount,
    private readonly source: FeedSource,
    private readonly unwanted: Pick<UnwantedMessages, "addListener" | "has">,
  ) {
    super();
    this.connections.add(source.addListener(() => this.takeChannels()));
    this.connections.add(td.updates.listen((update) => handle(this.handlers, update)));
    this.connections.add(
      unwanted.addListener(() => {
        for (const channel of this.channels.values()) channel.judgeAnew();
        this.changeAll();
      }),
    );
    this.takeChannels();
  }

  override dispose(): void {
    this.connections.dispose();
    this.updating.dispose();
    clearTimeout(this.leaving);
    this.pause?.dispose();
    super.dispose();
  }

  /** Begins at the top, with everything that is new; or goes on where the reader was. */
  open({ isReturning = false } = {}): void {
    for (const channel of this.channels.values()) channel.wake();
    if (isReturning && this.posts.length > 0) {
      this.wanted = Math.max(pageSize, this.posts.length);
      this.update();
      return;
    }
    this.wanted = pageSize;
    this.floor = undefined;
    this.isPatient = true;
    setTimeout(() => {
      this.isPatient = false;
      this.updating.schedule();
    }, patience);
    this.showNew();
  }

  /** Nobody reads: it only counts what is new. */
  close(): void {
    this.wanted = 0;
    for (const channel of this.channels.values()) channel.rest();
  }

  showNew(): void {
    for (const channel of this.channels.values()) channel.showNew();
    this.changeAll();
    this.update();
  }

  loadMore(): void {
    if (this.state !== "idle") return;
    this.wanted = this.posts.length + pageSize;
    this.update();
  }

  /** Asks again for what couldn't be had. */
  retry(): void {
    if (this.sourceState === "failed") this.sourceState = "idle";
    for (const { gap } of this.channels.values()) if (gap?.state === "failed") gap.state = "idle";
    this.update();
  }

  private readonly handlers: TdHandlers<TdUpdate> = {
    updateNewMessage: ({ message }) => {
      if (message.sending_state || message.scheduling_state) return;
      this.takeNext(message);
    },
    zelkMessagesSkipped: ({ chat_id, next_message_id }) =>
      this.withChannel(chat_id, (channel) => channel.skipTo(next_message_id)),
    updateMessageSendSucceeded: ({ message, old_message_id }) => {
      if (message.scheduling_state) return;
      this.withChannel(message.chat_id, (channel) => channel.remove([old_message_id]));
      this.takeNext(message);
    },
    updateChatLastMessage: ({ chat_id, last_message }) => {
      // Of some chats TDLib first tells without it.
      const first = last_message && !last_message.sending_state && TDParse.message(last_message);
      if (first) this.withChannel(chat_id, (channel) => channel.begin(first));
    },
    updateDeleteMessages: ({ chat_id, message_ids, from_cache }) => {
      // Messages that only leave TDLib's memory still exist.
      if (!from_cache) this.withChannel(chat_id, (channel) => channel.remove(message_ids));
    },
    zelkChatHistoryCleared: ({ chat_id }) => this.withChannel(chat_id, (channel) => channel.clear()),
    ...messageChanges((chatId, id, change) => this.changeMessage(chatId, id, change)),
    updateConnectionState: ({ state }) => {
      if (state["@type"] === "connectionStateReady") this.retry();
    },
  };

  private takeNext(told: td.message): void {
    const message = TDParse.message(told);
    if (message) this.withChannel(told.chat_id, (channel) => channel.takeNext(message));
  }

  private changeMessage(chatId: number, id: number, change: (message: ChatMessage) => ChatMessage): void {
    const channel = this.channels.get(chatId);
    if (channel?.change(id, change)) this.touch(channel);
  }

  private withChannel(chatId: number, change: (channel: FeedChannel) => void): void {
    const channel = this.channels.get(chatId);
    if (!channel) return;
    change(channel);
    this.touch(channel);
  }

  private touch(channel: FeedChannel): void {
    this.changed.add(channel);
    this.updating.schedule();
  }

  private changeAll(): void {
    for (const channel of this.channels.values()) this.changed.add(channel);
    this.updating.schedule();
  }

  private takeChannels(): void {
    const { channels: rows } = this.source;
    const isHidden = (message: ChatMessage) => this.unwanted.has(message);
    for (const { chatId, lastMessage } of rows) {
      if (this.channels.has(chatId)) continue;
      const channel = new FeedChannel(chatId, isHidden);
      this.channels.set(chatId, channel);
      if (lastMessage) channel.begin(lastMessage);
      channel.isLate = !this.reachesFloor(channel);
      if (this.wanted === 0) channel.rest();
      this.touch(channel);
    }
    if (this.channels.size > rows.length) this.leaving ??= setTimeout(() => this.dropLeft(), leaveMs);
  }

  private dropLeft(): void {
    this.leaving = undefined;
    const present = new Set(this.source.channels.map(({ chatId }) => chatId));
    for (const [chatId, channel] of this.channels) {
      if (present.has(chatId)) continue;
      this.channels.delete(chatId);
      this.touch(channel);
    }
  }

  // Showing

  private update(): void {
    this.updating.dispose();
    if (this.isDisposed) return;
    if (this.wanted === 0) {
      this.askFor(this.gapsAbove(undefined));
      this.newCount = [...this.channels.values()].reduce((count, channel) => count + channel.missedCount, 0);
      this.notifyListeners();
      return;
    }
    const { old, open, last } = this.look();
    this.newCount = this.sorted.length - old.length;
    this.show(old, open, last);
    this.notifyListeners();
    // There is nothing that they could wait above.
    if (this.state === "complete" && this.posts.length === 0 && this.newCount > 0) this.showNew();
  }

  /** Finds out what may be missing on the page that is wanted, and asks for it. */
  private look() {
    this.sort();
    const old = this.sorted.filter(({ isNew }) => !isNew);
    const wanted = old[this.wanted - 1]?.position;
    const last = wanted && this.floor && isAbove(wanted, this.floor) ? this.floor : wanted;
    const open = this.gapsAbove(last);
    this.ask(open, last);
    return { old, open, last };
  }

  /** Several answers come together; what they show can wait for the next frame, what they lack can't. */
  private lookAgain(channel: FeedChannel): void {
    this.touch(channel);
    if (this.isLookingAgain) return;
    this.isLookingAgain = true;
    queueMicrotask(() => {
      this.isLookingAgain = false;
      if (!this.isDisposed && this.wanted > 0) this.look();
    });
  }

  /** Sorts the posts of changed channels in among the others. */
  private sort(): void {
    if (this.changed.size === 0) return;
    const ids = new Set([...this.changed].map(({ chatId }) => chatId));
    const others = this.sorted.filter(({ chatId }) => !ids.has(chatId));
    const fresh = [...this.changed].flatMap((channel) => {
      if (channel.isLate) channel.isLate = !this.reachesFloor(channel);
      return channel.isLate || !this.channels.has(channel.chatId) ? [] : channel.posts;
    });
    fresh.sort((a, b) => FeedPosition.compare(a.position, b.position));
    this.changed.clear();
    const sorted: FeedPost[] = [];
    let next = 0;
    for (const post of others) {
      while (next < fresh.length && isAbove(fresh[next]!.position, post.position))
        sorted.push(fresh[next++]!);
      sorted.push(post);
    }
    this.sorted = [...sorted, ...fresh.slice(next)];
  }

  private reachesFloor(channel: FeedChannel): boolean {
    const { gap } = channel;
    return !gap || !this.floor || !isAbove(channel.positionOf(gap), this.floor);
  }

  /** Where something may be missing above this position, the highest first. */
  private gapsAbove(position: FeedPosition | undefined): OpenGap[] {
    const open: OpenGap[] = [];
    for (const channel of this.channels.values()) {
      const { gap } = channel;
      const top = gap && channel.positionOf(gap);
      if (gap && top && (!position || isAbove(top, position))) open.push({ channel, gap, position: top });
    }
    return open.sort((a, b) => FeedPosition.compare(a.position, b.position));
  }

  private show(all: readonly FeedPost[], open: readonly OpenGap[], last: FeedPosition | undefined): void {
    // What only the server knows may take long, and holds nobody back.
    const isOnDisk = ({ gap }: OpenGap) => gap.next === "disk";
    const isListAwaited = this.isPatient && this.sourceState === "asking";
    const held = isListAwaited ? this.unknownFrom : open.find(isOnDisk)?.position;
    const isFinal = ({ position }: FeedPost) => !held || !isAbove(held, position);
    const isWanted = ({ position }: FeedPost) => !last || !isAbove(last, position);
    const end = all.findLast((post) => isFinal(post) && isWanted(post))?.position;
    if (end && (!this.floor || isAbove(this.floor, end))) this.floor = end;
    const { floor } = this;
    const posts = floor ? all.filter(({ position }) => !isAbove(floor, position)) : emptyList;
    const isSame = posts.length === this.posts.length && posts.every((post, at) => post === this.posts[at]);
    if (!isSame) this.posts = posts;
    this.state = this.stateWith(open);
  }

  private stateWith(open: readonly OpenGap[]): FeedState {
    if (this.posts.length >= this.wanted) return "idle";
    const isAsking = open.some(({ gap }) => gap.state !== "failed") || this.sourceState === "asking";
    if (isAsking) return "loading";
    return open.length > 0 || this.sourceState === "failed" ? "failed" : "complete";
  }

  // Asking

  /** Where channels may stand that aren't known yet. */
  private get unknownFrom(): FeedPosition | undefined {
    const { knownDownTo } = this.source;
    return knownDownTo === undefined ? undefined : FeedPosition.topOf(knownDownTo);
  }

  private ask(open: readonly OpenGap[], last: FeedPosition | undefined): void {
    const { unknownFrom } = this;
    if (this.sourceState === "idle" && unknownFrom && (!last || isAbove(unknownFrom, last)))
      void this.askSource();
    this.askFor(open);
  }

  private askFor(open: readonly OpenGap[]): void {
    // What one channel is refused for that reason is refused to all of them.
    const mustWait = this.error instanceof TdError && this.error.waitLeft > 0;
    for (const { channel, gap } of open) {
      if (gap.state !== "idle") continue;
      if (gap.next === "disk") void this.askDisk(channel, gap);
      else if (mustWait) gap.state = "failed";
      else if (this.serverRequests < mostServerRequests) void this.askServer(channel, gap);
    }
  }

  private async askSource(): Promise<void> {
    this.sourceState = "asking";
    const isLoaded = await this.source.loadMore();
    this.sourceState = isLoaded ? "idle" : "failed";
    this.takeChannels();
    this.updating.schedule();
  }

  private async askDisk(channel: FeedChannel, gap: Gap): Promise<void> {
    gap.state = "asking";
    const page = await this.history(channel, gap, true).catch(() => emptyList);
    gap.state = "idle";
    if (!channel.fill(gap, page)) gap.next = "server";
    this.lookAgain(channel);
  }

  private async askServer(channel: FeedChannel, gap: Gap): Promise<void> {
    gap.state = "asking";
    this.serverRequests += 1;
    try {
      const page = await this.history(channel, gap, false);
      gap.state = "idle";
      if (!channel.fill(gap, page)) channel.close(gap);
    } catch (error) {
      gap.state = "failed";
      this.error = error;
      this.goOnLater(error);
    }
    this.serverRequests -= 1;
    this.lookAgain(channel);
  }

  /** Among many other posts nobody sees that some are missing. */
  private goOnLater(error: unknown): void {
    if (!(error instanceof TdError) || error.waitLeft === 0 || this.isDisposed) return;
    this.pause?.dispose();
    this.pause = startWait((error.waitLeft + 1) * 1000, () => this.retry());
  }

  private async history({ chatId }: FeedChannel, { from }: Gap, only_local: boolean) {
    const messages = await chatHistory(this.td, {
      "@type": "getChatHistory",
      chat_id: chatId,
      from_message_id: from,
      offset: 0,
      limit: pageSize,
      only_local,
    });
    return TDParse.messages({ messages });
  }
}

function isAbove(a: FeedPosition, b: FeedPosition): boolean {
  return FeedPosition.compare(a, b) < 0;
}
