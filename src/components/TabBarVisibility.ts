import { ChangeNotifier } from "../base/ChangeNotifier.ts";

/** How deep each tab's pages lie, and how many conversations are open. */
export class TabBarVisibility extends ChangeNotifier {
  private readonly depths = new Map<number, number>();
  private suppressions = 0;
  private isScheduled = false;

  get chatSuppressionCount(): number {
    return this.suppressions;
  }

  depthOf(tab: number): number {
    return this.depths.get(tab) ?? 0;
  }

  setDepth(tab: number, depth: number): void {
    if (this.depths.get(tab) === depth) return;
    this.depths.set(tab, depth);
    this.scheduleNotification();
  }

  retainChatSuppression(): void {
    this.suppressions += 1;
    this.scheduleNotification();
  }

  releaseChatSuppression(): void {
    if (this.suppressions === 0) return;
    this.suppressions -= 1;
    this.scheduleNotification();
  }

  /** Views report while they are being drawn or removed, when no other may change: listeners hear of it after. */
  private scheduleNotification(): void {
    if (this.isScheduled) return;
    this.isScheduled = true;
    queueMicrotask(() => {
      this.isScheduled = false;
      this.notifyListeners();
    });
  }
}
