/*
 * Sends the count to the icon at the start and after each change, leaving out repeats.
 */
import type { NativeChannels } from "../../../protocol/NativeChannels.ts";
import { debugLog } from "../../base/debugLog.ts";
import type { BadgeCount } from "./BadgeCount.ts";

type Badge = NativeChannels["zelk/app_badge"];

/** Keeps the badge of the program's icon in step with those inside. */
export class AppIconBadge {
  /**
   * Null until the first push, which is how start knows that it already ran.
   */
  private lastCount: number | null = null;

  async start(count: BadgeCount, icon: Badge): Promise<void> {
    if (this.lastCount !== null) return;
    count.addListener(() => void this.push(count.value, icon));
    await this.push(count.value, icon);
  }

  private async push(count: number, icon: Badge): Promise<void> {
    if (count === this.lastCount) return;
    // Set before the await, so the same count isn't sent twice while a call is under way.
    this.lastCount = count;
    try {
      await icon.setBadge({ count });
    } catch (error) {
      debugLog(`[Zelk] app icon badge update failed: ${error}`);
    }
  }
}
