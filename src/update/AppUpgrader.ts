import { debugLog } from "../base/debugLog.ts";
import { confirmDialog } from "../components/overlay/confirmDialog.tsx";
import { AppStrings } from "../l10n/AppStrings.ts";
import { AppVersion } from "../platform/AppVersion.ts";
import type { Platform } from "../platform/Platform.ts";
import { compareVersions, newestRelease, type Release } from "./appcast.ts";

const declinedKey = "update.declinedVersion";

/** Looks once for a newer version and offers it. Whoever declines is asked again only for a still newer one. */
export class AppUpgrader {
  private isStarted = false;

  constructor(private readonly untilQuiet: () => Promise<void>) {}

  async start(platform: Platform): Promise<void> {
    if (this.isStarted || platform.settings.updateFeedUrl === "") return;
    this.isStarted = true;
    try {
      const release = await this.newerRelease(platform);
      if (release) await this.offer(release, platform);
    } catch (error) {
      debugLog(`update check failed: ${error}`);
    }
  }

  private async newerRelease({ http, preferences, settings }: Platform): Promise<Release | null> {
    const feed = await http.text({ door: "updates", url: settings.updateFeedUrl, maxBytes: 1024 * 1024 });
    const release = newestRelease(feed);
    const known = preferences.getString(declinedKey) ?? "0";
    const isNewer = (version: string) => release !== null && compareVersions(release.version, version) > 0;
    return isNewer(AppVersion.current.name) && isNewer(known) ? release : null;
  }

  private async offer({ version, link }: Release, platform: Platform): Promise<void> {
    await this.untilQuiet();
    const accepted = await confirmDialog({
      title: "updateAvailableTitle",
      message: AppStrings.t("updateAvailableMessage", { value1: version, value2: AppVersion.current.name }),
      confirmText: "updateAvailableOpen",
      cancelText: "growthPromptLater",
      asker: "program",
    });
    if (accepted) await platform.openExternal(link);
    else await platform.preferences.set(declinedKey, version);
  }
}
