import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { type Disposable, DisposableStore } from "../../base/Disposable.ts";
import { listenToLifecycle } from "../../platform/AppLifecycle.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { estimateHeadingHeight } from "../screen/entries/estimateHeight.ts";
import { EndFollower, type FollowedMessages } from "../screen/state/EndFollower.ts";
import { endHeight } from "../screen/state/endHeight.ts";
import { isWatched } from "../screen/state/isWatched.ts";
import { unreadShare } from "../screen/state/openingAnchor.ts";
import { Sight } from "../screen/state/Sight.ts";
import type { TranscriptView } from "../screen/state/TranscriptView.ts";
import type { RowAnchor } from "../transcript/ScrollAnchor.ts";
import type { TranscriptRow } from "../transcript/TranscriptRow.ts";
import type { MessageThread } from "./MessageThread.ts";

const lineHeight = estimateHeadingHeight({ hasUnreadDivider: true, time: undefined });

/** An answer, the line above the new ones, or where older ones come from. */
export type ThreadRecord = ChatMessage | "new" | "older";
type ThreadRow = TranscriptRow<ThreadRecord>;

const rowId = (messageId: number) => `reply-${messageId}`;

/** The rows of a thread, and where its reader is: answers come in at the end as messages do in a chat. */
export class ThreadReader extends ChangeNotifier implements FollowedMessages {
  rows: readonly ThreadRow[] = [];
  view: TranscriptView | null = null;
  /** The newest answer is out of sight. */
  isAway = false;
  private takenTo = 0;
  /** The first new answer when the reader followed the end no longer. */
  private newFrom: number | undefined;
  private readonly known = new WeakMap<ChatMessage, ThreadRow>();
  private readonly follower = new EndFollower(this);
  private readonly sight = new Sight(() => this.look());

  constructor(private readonly thread: MessageThread) {
    super();
  }

  open(): Disposable {
    const connections = new DisposableStore();
    connections.add(this.thread.addListener(() => this.take()));
    connections.add(listenToLifecycle(() => this.look()));
    connections.add(this.sight);
    return connections;
  }

  /** For the list's `ref`. */
  readonly attach = (view: TranscriptView | null): void => {
    this.view = view;
  };

  /** The list moved, by the reader or under them. */
  readonly onMove = (byUser: boolean): void => {
    if (byUser && this.isNearEnd) this.follower.arrive();
    else if (byUser && this.view?.isMovingUp) this.lead((follower) => follower.stand());
    this.look();
  };

  readonly focusList = (): void => {
    this.view?.focusList();
  };

  readonly goToEnd = (): void => this.follower.lead();

  get isNearEnd(): boolean {
    return (this.view?.distanceToEnd ?? 0) <= endHeight;
  }

  get newestId(): number {
    return this.thread.replies.at(-1)?.id ?? 0;
  }

  nextAfter(messageId: number): number | undefined {
    return this.thread.replies.find(({ id }) => id > messageId)?.id;
  }

  placeBelowRead(messageId: number): RowAnchor {
    return { row: rowId(messageId), top: unreadShare * (this.view?.height ?? 0) + lineHeight };
  }

  private take(): void {
    this.buildRows();
    const newest = this.thread.replies.at(-1);
    if (newest && newest.id > this.takenTo) {
      this.takenTo = newest.id;
      // What the user sends from elsewhere doesn't lead them away here.
      if (newest.isSending && isWatched(this.view)) this.goToEnd();
      else this.lead((follower) => follower.take());
    }
    this.notifyListeners();
  }

  /** Whoever follows no longer finds a line where the new answers begin. */
  private lead(act: (follower: EndFollower) => void): void {
    const { follower } = this;
    const { firstNew } = follower;
    act(follower);
    if (firstNew === undefined || follower.isFollowing || firstNew === this.newFrom) return;
    this.newFrom = firstNew;
    this.buildRows();
    this.notifyListeners();
  }

  private buildRows(): void {
    const { replies, olderState } = this.thread;
    const [first] = replies;
    // Another row for each page: the list holds the answers, not what stands above them.
    const above = olderState === "complete" ? [] : [this.rowAbove(first?.id ?? 0, "older", 60)];
    const rows = replies.flatMap((reply) =>
      reply.id === this.newFrom
        ? [this.rowAbove(reply.id, "new", lineHeight), this.rowOf(reply)]
        : this.rowOf(reply),
    );
    this.rows = [...above, ...rows];
  }

  private rowAbove(messageId: number, record: "new" | "older", height: number): ThreadRow {
    const id = `${record}-${messageId}`;
    return this.rows.find((row) => row.id === id) ?? { id, record, estimate: () => height };
  }

  private rowOf(reply: ChatMessage): ThreadRow {
    const estimate = (width: number) => 64 + 20 * Math.ceil(reply.text.length / (width / 8));
    const row = this.known.get(reply) ?? { id: rowId(reply.id), record: reply, estimate };
    this.known.set(reply, row);
    return row;
  }

  /** Works out whether the reader follows the end. */
  private look(): void {
    const { view, follower } = this;
    if (!view) return;
    this.lead(() => follower.look());
    const seen = this.sight.look(isWatched(view) ? view.rowsInView : [], {
      rows: this.rows,
      view,
      isComing: follower.firstNew !== undefined,
    });
    const hasSeenNewest = seen.includes(this.rows.at(-1)?.id ?? "");
    if (this.isNearEnd) follower.rest(hasSeenNewest);
    const isAway = !this.isNearEnd;
    if (isAway === this.isAway) return;
    this.isAway = isAway;
    this.notifyListeners();
  }
}
