import { debugLog } from "../../base/debugLog.ts";
import type { NativeChannels } from "../../platform/Platform.ts";
import type { BadgeCount } from "./BadgeCount.ts";

/** Keeps the badge of the program's icon in step with those inside. */
export class AppIconBadge {
  private lastCount: number | null = null;

  async start(count: BadgeCount, channels: NativeChannels): Promise<void> {
    if (this.lastCount !== null) return;
    count.addListener(() => void this.push(count.value, channels));
    await this.push(count.value, channels);
  }

  private async push(count: number, channels: NativeChannels): Promise<void> {
    if (count === this.lastCount) return;
    this.lastCount = count;
    try {
      await channels.invoke("zelk/app_badge", "setBadge", { count });
    } catch (error) {
      debugLog(`[Zelk] app icon badge update failed: ${error}`);
    }
  }
}
