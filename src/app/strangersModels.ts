import { Broadcast } from "../base/Broadcast.ts";
import type { AppModels } from "../models/AppModels.ts";
import { SnapshotPreferences } from "../platform/Preferences.ts";
import { KeywordBlocker } from "../settings/keywords/KeywordBlocker.ts";
import { GhostModeController } from "../settings/protection/GhostModeController.ts";
import { TranslationController } from "../settings/translation/TranslationController.ts";
import { SummaryController } from "../summary/SummaryController.ts";
import { Proxies } from "../tdlib/connection/Proxies.ts";

/**
 * What the views have for somebody with the decoy PIN. They find these settings as on the first day, and what they
 * change is forgotten: the user's name their services, and would send chats to whichever address was typed there.
 */
export function strangersModels(models: AppModels): AppModels {
  const { openAccounts, platform } = models;
  const preferences = new SnapshotPreferences();
  return {
    ...models,
    ghostMode: new GhostModeController(preferences),
    keywordBlocker: new KeywordBlocker(preferences),
    proxies: new Proxies(
      { accountOpened: new Broadcast(), activeAccount: openAccounts.active.td, openAccounts: [] },
      preferences,
    ),
    summaries: new SummaryController({ ...platform, preferences }),
    translation: new TranslationController(preferences, platform.settings.lingvaUrl),
  };
}
