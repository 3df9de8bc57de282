import type { Disposable } from "../../base/Disposable.ts";
import type { ReadReceiptPolicy } from "../../chat/model/ChatModelServices.ts";
import type { RowAnchor } from "../../chat/transcript/ScrollAnchor.ts";
import type { TranscriptList } from "../../chat/transcript/TranscriptList.tsx";
import { listenToLifecycle } from "../../platform/AppLifecycle.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { FreshCounts } from "../postCard/FreshCounts.ts";
import { Post } from "../postCard/Post.ts";
import type { MergedFeed } from "./MergedFeed.ts";
import type { RecentComments } from "./RecentComments.ts";

/** Who scrolls by doesn't read. */
const readingMs = 500;
const topInset = 8;
/** More is asked for when fewer posts than this lie below the view. */
const nearEnd = 8;
const glideMs = 250;
/** A window that turns draws the feed anew in another layout: the reader goes on where they were. */
const redrawnMs = 1000;

const left = new WeakMap<MergedFeed, { readonly anchor: RowAnchor | undefined; readonly time: number }>();

/** Follows where the reader is in the feed: keeps that anchor, and renews what is in view. */
export class FeedReader<T> implements Disposable {
  private list: TranscriptList<T> | null = null;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private readonly counts: FreshCounts;
  private wakeUps: Disposable | undefined;
  /** Posts that slip in above the first one are seen at once. */
  private isAtTop = true;

  constructor(
    private readonly feed: MergedFeed,
    private readonly comments: RecentComments,
    td: TdAccount,
    ghostMode: ReadReceiptPolicy,
    private startsAt?: RowAnchor,
  ) {
    this.counts = new FreshCounts(td, ghostMode);
    this.isAtTop = !startsAt;
  }

  dispose(): void {
    left.set(this.feed, { anchor: this.anchor, time: performance.now() });
    clearTimeout(this.timer);
    this.wakeUps?.dispose();
    this.counts.dispose();
  }

  /** The list begins where the reader was, and not at the top. */
  get isReturning(): boolean {
    return !this.isAtTop;
  }

  get anchor(): RowAnchor | undefined {
    const anchor = this.list?.anchor;
    return this.isAtTop || anchor === "end" ? undefined : anchor;
  }

  readonly attach = (list: TranscriptList<T> | null): void => {
    this.list = list;
    this.wakeUps?.dispose();
    if (!list) return;
    this.wakeUps = listenToLifecycle(() => this.readSoon());
    const last = left.get(this.feed);
    if (last && performance.now() - last.time < redrawnMs) this.startsAt ??= last.anchor;
    left.delete(this.feed);
    this.isAtTop = !this.startsAt;
    if (this.startsAt) list.show(this.startsAt);
    else this.holdTop();
    this.startsAt = undefined;
  };

  readonly focusList = (): void => {
    this.list?.focusList();
  };

  readonly onMove = (byUser: boolean): void => {
    if (byUser) this.isAtTop = (this.list?.offset ?? 0) <= topInset;
    this.readSoon();
    const last = this.feed.posts.slice(-nearEnd);
    if (last.some((post) => this.list?.boxOf(Post.key(post)))) this.feed.loadMore();
  };

  /** To be called when other posts are shown. */
  holdTop(): void {
    if (this.isAtTop) this.goToTop(0);
  }

  showNew(): void {
    this.feed.showNew();
    this.isAtTop = true;
    this.goToTop(glideMs);
  }

  private goToTop(duration: number): void {
    const [first] = this.feed.posts;
    if (first) this.list?.show({ row: Post.key(first), top: topInset }, { duration });
  }

  private readSoon(): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.read(), readingMs);
  }

  private read(): void {
    const { list } = this;
    if (!list?.isOnScreen || document.hidden) return;
    const posts = this.feed.posts.filter((post) => {
      const box = list.boxOf(Post.key(post));
      return box && box.bottom > 0 && box.top < list.height;
    });
    this.comments.want(posts);
    this.counts.see(posts);
  }
}
