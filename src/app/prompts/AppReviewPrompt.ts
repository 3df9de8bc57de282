/*
 * Counts sent messages in the preferences and, once enough have gone out, asks for a rating. Each
 * successful send passes through `count`; when `isDue` agrees, `schedule` waits a little and `ask`
 * then waits for a quiet moment before it shows the dialog. A yes ends both counting and asking
 * for good, while a no starts a pause.
 */
import { FrameTask } from "../../base/FrameTask.ts";
import { presentTime } from "../../base/presentTime.ts";
import { reportError } from "../../base/reportError.ts";
import { confirmDialog } from "../../components/overlay/confirmDialog.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import type { Platform } from "../../platform/Platform.ts";
import { remember } from "../../platform/remember.ts";
import type { TdClient } from "../../tdlib/TdClient.ts";

const sentCountKey = "appReview.sentCount";
const requestedKey = "appReview.requested";
const declinedKey = "appReview.lastDeclinedMs";

const enoughSent = 10;
const pauseMs = 14 * 24 * 60 * 60 * 1000;
const delayMs = 2000;

type ReviewPlatform = Pick<Platform, "preferences" | "settings" | "openExternal">;

/** Asks people who use the program whether they want to rate it. Without a store page there is nothing to ask. */
export class AppReviewPrompt {
  private platform: ReviewPlatform | null = null;
  /**
   * True from the wait for quiet until the answer is dealt with. Together with `isScheduled` it
   * keeps a second question from starting meanwhile.
   */
  private isShowing = false;
  private isScheduled = false;

  constructor(private readonly untilQuiet: () => Promise<void>) {}

  start(client: Pick<TdClient, "subscribe">, platform: ReviewPlatform): void {
    // A second subscription would count each message twice.
    if (this.platform) return;
    this.platform = platform;
    client.subscribe().listen((update) => {
      if (update["@type"] === "updateMessageSendSucceeded") this.count(platform);
    });
  }

  async openFromSettings({ settings, openExternal }: ReviewPlatform): Promise<void> {
    if (settings.storeUrl !== "") await openExternal(settings.storeUrl).catch(showFailure);
  }

  private count(platform: ReviewPlatform): void {
    const { preferences } = platform;
    if (preferences.getBool(requestedKey)) return;
    remember(preferences, sentCountKey, (preferences.getInt(sentCountKey) ?? 0) + 1);
    // Checked on each send, not by a timer: after a no, the question returns with the first
    // message sent once 14 days have passed.
    if (!this.isScheduled && !this.isShowing && isDue(platform)) this.schedule(platform);
  }

  private schedule(platform: ReviewPlatform): void {
    this.isScheduled = true;
    const ask = () => {
      this.isScheduled = false;
      if (isDue(platform)) this.ask(platform).catch(reportError);
    };
    new FrameTask(() => setTimeout(ask, delayMs)).schedule();
  }

  private async ask(platform: ReviewPlatform): Promise<void> {
    this.isShowing = true;
    try {
      await this.untilQuiet();
      const accepted = await confirmDialog({
        title: "rateAppPromptTitle",
        message: "rateAppPromptMessage",
        confirmText: "rateAppYes",
        cancelText: "rateAppNotNow",
        asker: "program",
      });
      if (accepted) {
        // Stored before the page opens, so a failure there doesn't bring the question back.
        remember(platform.preferences, requestedKey, true);
        await this.openFromSettings(platform);
      } else remember(platform.preferences, declinedKey, presentTime());
    } finally {
      // Also runs when the dialog fails; otherwise no later send could ask again.
      this.isShowing = false;
    }
  }
}

function isDue({ preferences, settings }: ReviewPlatform): boolean {
  if (settings.storeUrl === "" || preferences.getBool(requestedKey)) return false;
  const declined = preferences.getInt(declinedKey);
  return (
    (preferences.getInt(sentCountKey) ?? 0) >= enoughSent &&
    (declined === undefined || presentTime() - declined >= pauseMs)
  );
}
