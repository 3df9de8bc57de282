import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { type Disposable, DisposableStore } from "../../base/Disposable.ts";
import { passedTime, startWait } from "../../base/passedTime.ts";
import type { ChatModelServices } from "../../chat/model/ChatModelServices.ts";
import { ChatViewModel } from "../../chat/model/ChatViewModel.ts";
import { failureOf } from "../../chat/model/state/WindowEnd.ts";
import { estimatePostHeight } from "../../chat/post/estimatePostHeight.ts";
import { PostLikes } from "../../chat/post/PostLikes.ts";
import { isWatched } from "../../chat/screen/state/isWatched.ts";
import { Sight } from "../../chat/screen/state/Sight.ts";
import type { TranscriptView } from "../../chat/screen/state/TranscriptView.ts";
import { tellSendFailures } from "../../chat/tellSendFailures.ts";
import type { RowInView, ScrollAnchor } from "../../chat/transcript/ScrollAnchor.ts";
import type { TranscriptRow } from "../../chat/transcript/TranscriptRow.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import type { Account } from "../../models/Account.ts";
import { listenToLifecycle } from "../../platform/AppLifecycle.ts";
import { PostList, type TopicPost } from "./PostList.ts";

/** Older posts are asked for when less than this is left below, in layout pixels. */
const near = 2000;
/** So near to the upper end, the reader sees the newest post. */
const top = 24;
const inset = 8;
/** Whoever sees no more of a post than its foot hasn't seen what it says. */
const foot = 48;
/** So many new messages are loaded by themselves, for their posts to be counted. */
const mostCounted = 1000;

type FeedRow = TranscriptRow<TopicPost | "end">;

/** The posts of one topic, or of all, and where their reader is. It lives on while another topic is shown. */
export class TopicFeed extends ChangeNotifier {
  readonly model: ChatViewModel;
  readonly likes: PostLikes;
  rows: readonly FeedRow[] = [];
  /** Posts that arrived above what the reader sees. */
  newCount = 0;

  private readonly list: PostList;
  private readonly unfolded = new Set<string>();
  private readonly connections = new DisposableStore();
  private view: TranscriptView | null = null;
  private anchor: ScrollAnchor | undefined;
  private readonly sight = new Sight(() => this.look());
  /** The newest post when the reader last saw the upper end, by its last message. */
  private sawTo: number | undefined;
  /** The generation of the window that the reader wants to leave for the newest post. */
  private leaves: number | undefined;
  private isOpen = false;
  private isLoading = false;
  private retry: Disposable | undefined;

  constructor(
    account: Account,
    services: ChatModelServices,
    chat: { readonly chatId: number; readonly title: string },
    readonly topicId: number | undefined,
  ) {
    super();
    this.model = new ChatViewModel({ ...chat, topicId, account, services, openAtLatest: true, isFeed: true });
    this.likes = PostLikes.of(account, chat.chatId);
    this.list = new PostList(this.model);
  }

  open(): void {
    if (this.isOpen) return;
    this.isOpen = true;
    this.connections.add(this.model.addListener(() => this.follow()));
    this.connections.add(this.likes.addListener(() => this.notifyListeners()));
    this.connections.add(listenToLifecycle(() => this.look()));
    this.connections.add(tellSendFailures(this.model));
    this.model.onAppear();
  }

  override dispose(): void {
    this.retry?.dispose();
    this.sight.dispose();
    this.connections.dispose();
    this.model.onDisappear();
    this.model.dispose();
    super.dispose();
  }

  /** Nothing could be loaded at the lower end, or nothing at all. */
  get hasFailed(): boolean {
    return failureOf(this.model.olderEnd) !== undefined;
  }

  /** There is no post, and there are no more messages among which one could be. */
  get isEmpty(): boolean {
    const { isInitialLoadDone, hasMoreOlder, hasNewerMessages } = this.model;
    return isInitialLoadDone && !hasMoreOlder && !hasNewerMessages && this.posts.length === 0;
  }

  /** There may be more new posts than `newCount`. */
  get hasMoreNew(): boolean {
    return this.model.hasNewerMessages;
  }

  /** The reader wants to see the newest post, and it isn't here yet. */
  get isJumping(): boolean {
    return this.leaves !== undefined;
  }

  get posts(): readonly TopicPost[] {
    return this.list.posts;
  }

  commentsOf(post: TopicPost): readonly TopicPost[] {
    return this.list.commentsOf(post);
  }

  isUnfolded({ key }: TopicPost): boolean {
    return this.unfolded.has(key);
  }

  unfold({ key }: TopicPost): void {
    this.unfolded.add(key);
    this.notifyListeners();
  }

  /** For the list's `ref`. */
  readonly attach = (view: TranscriptView | null): void => {
    if (!view) this.anchor = this.view?.anchor;
    this.view = view;
    const { anchor } = this;
    const isThere = anchor === "end" || this.rows.some(({ id }) => id === anchor?.row);
    if (anchor && isThere) view?.show(anchor);
    else this.showTop();
  };

  readonly focusList = (): void => {
    this.view?.focusList();
  };

  /** The list moved, by the reader or under them. */
  readonly onMove = (): void => {
    this.look();
    void this.load();
  };

  /** However the reader goes to the newest post, they have done with the others. */
  readonly returnToNewest = async (): Promise<void> => {
    const { model } = this;
    if (this.isJumping) return;
    if (model.hasNewerMessages && !(await this.loadNewest())) return;
    this.showTop();
    this.sawTo = this.newestId;
    this.look();
    await model.markLoadedMessagesRead();
  };

  /** False when Telegram refuses, which the reader is told, and when there is nobody left to see it. */
  private async loadNewest(): Promise<boolean> {
    this.leaves = this.model.window.generation;
    this.notifyListeners();
    try {
      return await this.model.loadLatestHistory();
    } catch (error) {
      if (!this.isDisposed) showFailure(error, "loadFailed");
      return false;
    } finally {
      this.leaves = undefined;
      this.notifyListeners();
    }
  }

  private showTop(): void {
    const [first] = this.rows;
    if (first) this.view?.show({ row: first.id, top: inset });
  }

  private get newestId(): number | undefined {
    return this.posts[0]?.messageIds.at(-1);
  }

  private follow(): void {
    const before = this.posts[0]?.key;
    const { model } = this;
    if (this.list.update() || this.rows.length === 0) {
      this.rows = this.rowsOf(this.posts);
      // Nobody has missed what was there from the start.
      this.sawTo ??= this.newestId;
      const newest = model.message(this.posts[0]?.messageIds[0] ?? 0);
      const isOther = before !== undefined && before !== this.posts[0]?.key;
      if (this.isJumping && this.leaves !== model.window.generation) this.showTop();
      // What the user posts here is what they want to see.
      else if (isOther && newest?.isSending && isWatched(this.view)) void this.returnToNewest();
    }
    this.notifyListeners();
    // The list may have nothing to draw for that, and asks for nothing then.
    if (this.posts.length === 0 || model.hasNewerMessages) void this.load();
  }

  private rowsOf(posts: readonly TopicPost[]): readonly FeedRow[] {
    if (posts.length === 0) return [];
    const known = new Map(this.rows.map((row) => [row.record, row]));
    const rows = posts.map(
      (post): FeedRow =>
        known.get(post) ?? {
          id: post.key,
          record: post,
          estimate: (width) =>
            estimatePostHeight(
              post.messageIds.flatMap((id) => this.model.message(id) ?? []),
              width,
            ),
        },
    );
    // Another row for each page: who reads at the end stays at what they read.
    return [...rows, { id: `end-${posts.at(-1)!.key}`, record: "end", estimate: () => 56 }];
  }

  /** Loads what the reader will soon see, and goes on while what comes holds no posts. */
  private async load(): Promise<void> {
    if (this.isLoading || this.isDisposed) return;
    this.isLoading = true;
    try {
      for (let end = this.wantedEnd; end && (await this.loadPage(end)); end = this.wantedEnd)
        await new Promise(requestAnimationFrame);
    } finally {
      this.isLoading = false;
    }
    this.retry?.dispose();
    const { olderEnd, newerEnd } = this.model;
    const waits = [olderEnd, newerEnd].flatMap((end) =>
      end.state === "failed" ? end.retryAt - passedTime() : [],
    );
    const wait = Math.min(...waits.filter((time) => time > 0));
    if (Number.isFinite(wait) && !this.isDisposed) this.retry = startWait(wait + 1, () => this.load());
  }

  private get wantedEnd(): "older" | "newer" | undefined {
    const { view, model } = this;
    if (this.isDisposed || !model.isInitialLoadDone || this.isEmpty) return undefined;
    if (this.posts.length === 0) return model.canLoadOlder || !model.canLoadNewer ? "older" : "newer";
    if (!view || view.height === 0) return undefined;
    if (view.distanceToEnd < near && model.canLoadOlder) return "older";
    return model.canLoadNewer && (this.hidesMissed || this.countNewMessages() < mostCounted)
      ? "newer"
      : undefined;
  }

  /** The reader has their own post on top, and what others wrote before it is missing below. */
  private get hidesMissed(): boolean {
    const { model, view } = this;
    const newest = model.message(this.posts[0]?.messageIds[0] ?? 0);
    if (!newest || !view || view.offset > top || !model.hasNewerMessages) return false;
    return newest.isSending || model.window.isAhead(newest);
  }

  private countNewMessages(): number {
    let count = 0;
    for (const _ of this.model.window.after(this.sawTo ?? 0)) count += 1;
    return count;
  }

  /** False when it makes no sense to go on. */
  private async loadPage(end: "older" | "newer"): Promise<boolean> {
    const { model } = this;
    if (end === "newer")
      return this.hidesMissed ? model.loadLatestHistory().catch(() => model.loadNewer()) : model.loadNewer();
    const { generation } = model.window;
    const hasCome = model.canLoadOlder && (await model.loadOlder());
    this.notifyListeners();
    return hasCome || model.window.generation !== generation;
  }

  /**
   * What these rows hold. Comments are seen with their post, which counts them. Telegram's own messages count as unread
   * too, and nobody will ever scroll to them.
   */
  private messagesIn(rows: readonly string[]): number[] {
    const keys = new Set(rows);
    const posts = this.posts.filter(({ key }) => keys.has(key));
    const seen = posts.flatMap((post) => [post, ...this.commentsOf(post)]).flatMap((post) => post.messageIds);
    return [...seen, ...this.model.messages.filter(({ isService }) => isService).map(({ id }) => id)];
  }

  /** Works out what the reader has seen. */
  private look(): void {
    const { view, posts, model } = this;
    if (!view || posts.length === 0) return;
    const isSeen = isWatched(view);
    if (isSeen && view.offset <= top) this.sawTo = this.newestId;
    const inView = isSeen && model.hasUnseen ? this.postsInView(view) : [];
    const seen = this.sight.look(inView, { rows: this.rows, view });
    if (seen.length > 0) model.see(this.messagesIn(seen));
    const newCount = this.countNewPosts();
    if (newCount === this.newCount) return;
    this.newCount = newCount;
    this.notifyListeners();
  }

  private postsInView(view: TranscriptView): readonly RowInView[] {
    return view.rowsInView.filter(({ row }) => view.boxOf(row)!.bottom > foot);
  }

  private countNewPosts(): number {
    const { posts, model } = this;
    // It may have been on its way then.
    const sawTo = model.window.latestId(this.sawTo ?? 0);
    const count = posts.findIndex(({ messageIds }) => messageIds.at(-1)! <= sawTo);
    return count < 0 ? posts.length : count;
  }
}
