import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { Disposable } from "../../base/Disposable.ts";
import { shallowEqual } from "../../base/useSelector.ts";
import type { TdClient } from "../../tdlib/TdClient.ts";

type Counts = Pick<TdClient, "activeSlot" | "changes" | "unreadCountsForActiveSlot">;

/** How much the active account has not read. */
export class UnreadBadgeModel extends ChangeNotifier {
  private state = { slot: -1, chatCount: 0, messageCount: 0 };
  private subscription: Disposable | null = null;

  constructor(private readonly client: Counts) {
    super();
  }

  get unreadChatCount(): number {
    return this.state.chatCount;
  }

  get unreadMessageCount(): number {
    return this.state.messageCount;
  }

  start(): void {
    if (this.subscription) return;
    this.sync();
    this.subscription = this.client.changes.listen(() => this.sync());
  }

  override dispose(): void {
    this.subscription?.dispose();
    super.dispose();
  }

  private sync(): void {
    const { chatCount, messageCount } = this.client.unreadCountsForActiveSlot();
    const next = { slot: this.client.activeSlot, chatCount, messageCount };
    if (shallowEqual(next, this.state)) return;
    this.state = next;
    this.notifyListeners();
  }
}
