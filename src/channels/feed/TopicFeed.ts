import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { DisposableStore } from "../../base/Disposable.ts";
import type { ChatModelServices } from "../../chat/model/ChatModelServices.ts";
import { ChatViewModel } from "../../chat/model/ChatViewModel.ts";
import { failureOf } from "../../chat/model/state/WindowEnd.ts";
import { estimatePostHeight } from "../../chat/post/estimatePostHeight.ts";
import { PostLikes } from "../../chat/post/PostLikes.ts";
import type { TranscriptView } from "../../chat/screen/state/TranscriptView.ts";
import { tellSendFailures } from "../../chat/tellSendFailures.ts";
import type { ScrollAnchor } from "../../chat/transcript/ScrollAnchor.ts";
import type { TranscriptRow } from "../../chat/transcript/TranscriptRow.ts";
import type { Account } from "../../models/Account.ts";
import { lifecycleState, listenToLifecycle } from "../../platform/AppLifecycle.ts";
import { PostList, type TopicPost } from "./PostList.ts";

/** Older posts are asked for when less than this is left below, in layout pixels. */
const near = 2000;
/** So near to the upper end, the reader sees the newest post. */
const top = 24;
const inset = 8;

type FeedRow = TranscriptRow<TopicPost | "end">;

/** The posts of one topic, or of all, and where their reader is. It lives on while another topic is shown. */
export class TopicFeed extends ChangeNotifier {
  readonly model: ChatViewModel;
  readonly likes: PostLikes;
  rows: readonly FeedRow[] = [];
  /** There is no post, and there are no more messages among which one could be. */
  isEmpty = false;
  /** Posts that arrived above what the reader sees. */
  newCount = 0;

  private readonly list: PostList;
  private readonly unfolded = new Set<string>();
  private readonly connections = new DisposableStore();
  private view: TranscriptView | null = null;
  private anchor: ScrollAnchor | undefined;
  /** The newest post that the reader saw. */
  private seen: string | undefined;
  private isOpen = false;
  private isLoading = false;
  private retryTimer: ReturnType<typeof setTimeout> | undefined;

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
    clearTimeout(this.retryTimer);
    this.connections.dispose();
    this.model.onDisappear();
    this.model.dispose();
    super.dispose();
  }

  /** Nothing could be loaded at the lower end, or nothing at all. */
  get hasFailed(): boolean {
    return failureOf(this.model.olderEnd) !== undefined;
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
    if (view && this.anchor) view.show(this.anchor);
    else if (view) this.showNewest();
  };

  /** The list moved, by the reader or under them. */
  readonly onMove = (): void => {
    this.look();
    void this.load();
  };

  readonly showNewest = (): void => {
    const [first] = this.rows;
    if (first) this.view?.show({ row: first.id, top: inset });
  };

  private follow(): void {
    const before = this.posts[0]?.key;
    const { model } = this;
    if (this.list.update() || this.rows.length === 0) {
      this.rows = this.rowsOf(this.posts);
      const newest = model.message(this.posts[0]?.messageIds[0] ?? 0);
      // What the user posts is what they want to see.
      if (before !== undefined && before !== this.posts[0]?.key && newest?.isSending) this.showNewest();
    }
    this.notifyListeners();
    if (model.isInitialLoadDone && this.posts.length === 0) void this.load();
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
      while (this.isMoreWanted && (await this.loadPage())) await new Promise(requestAnimationFrame);
    } finally {
      this.isLoading = false;
    }
    const { olderEnd } = this.model;
    clearTimeout(this.retryTimer);
    const wait = olderEnd.state === "failed" ? olderEnd.retryAt - performance.now() : 0;
    if (wait > 0 && !this.isDisposed) this.retryTimer = setTimeout(() => void this.load(), wait + 1);
  }

  private get isMoreWanted(): boolean {
    if (this.isDisposed || !this.model.isInitialLoadDone || this.isEmpty) return false;
    if (this.posts.length === 0) return true;
    const { view, model } = this;
    if (!view || view.height === 0) return false;
    return (view.distanceToEnd < near && model.canLoadOlder) || (view.offset < near && model.canLoadNewer);
  }

  /** False when it makes no sense to go on. */
  private async loadPage(): Promise<boolean> {
    const { model, view } = this;
    if (view && view.offset < near && model.canLoadNewer) return model.loadNewer();
    const { generation } = model.window;
    const hasCome = model.canLoadOlder && (await model.loadOlder());
    this.isEmpty = !model.hasMoreOlder && this.posts.length === 0;
    this.notifyListeners();
    return hasCome || model.window.generation !== generation;
  }

  /**
   * What the reader has in view. Comments are seen with their post, which counts them. Telegram's own messages count as
   * unread too, and nobody will ever scroll to them.
   */
  private messagesIn({ rowsInView }: TranscriptView): number[] {
    const isInView = new Set(rowsInView.map(({ row }) => row));
    const posts = this.posts.filter(({ key }) => isInView.has(key));
    const seen = posts.flatMap((post) => [post, ...this.commentsOf(post)]).flatMap((post) => post.messageIds);
    return [...seen, ...this.model.messages.filter(({ isService }) => isService).map(({ id }) => id)];
  }

  /** Works out what the reader has seen. */
  private look(): void {
    const { view, posts, model } = this;
    if (!view || posts.length === 0) return;
    if (view.isOnScreen && lifecycleState() === "resumed") {
      if (view.offset <= top) this.seen = posts[0]!.key;
      if (model.hasUnseen) model.see(this.messagesIn(view));
    }
    const newCount = Math.max(
      0,
      posts.findIndex(({ key }) => key === this.seen),
    );
    if (newCount === this.newCount) return;
    this.newCount = newCount;
    this.notifyListeners();
  }
}
