import { AccountBackupService } from "../auth/AccountBackupService.ts";
import { AccountStore } from "../auth/AccountStore.ts";
import { AuthManager } from "../auth/AuthManager.ts";
import { ReviewLoginCodeService } from "../auth/ReviewLoginCodeService.ts";
import { ChatModelServices } from "../chat/model/ChatModelServices.ts";
import { MusicPlayerController } from "../chat/music/MusicPlayerController.ts";
import { ChatStores } from "../chats/model/ChatStores.ts";
import { DrawerController } from "../components/DrawerController.ts";
import { AppLocaleController } from "../l10n/AppLocaleController.ts";
import type { Platform } from "../platform/Platform.ts";
import { ReadLaterStore } from "../readLater/ReadLaterStore.ts";
import { AutoDownloadMediaController } from "../settings/AutoDownloadMediaController.ts";
import { AppIconController } from "../settings/appIcon/AppIconController.ts";
import { windowIcon } from "../settings/appIcon/windowIcon.ts";
import { KeywordBlocker } from "../settings/keywords/KeywordBlocker.ts";
import { AppLockController } from "../settings/protection/AppLockController.ts";
import { CleanModeController } from "../settings/protection/CleanModeController.ts";
import { GhostModeController } from "../settings/protection/GhostModeController.ts";
import { TranslationController } from "../settings/translation/TranslationController.ts";
import { DailySummaryScheduler } from "../summary/DailySummaryScheduler.ts";
import { DailySummaryStore } from "../summary/DailySummaryStore.ts";
import { SummaryController } from "../summary/SummaryController.ts";
import { ConnectionStatus } from "../tdlib/ConnectionStatus.ts";
import type { TdClient } from "../tdlib/TdClient.ts";
import { ThemeController } from "../theme/ThemeController.ts";
import type { AppModels } from "./models.ts";

/** Stores whose content belongs to one account: they forget it when another one becomes active. */
const accountBound: readonly { reset(): void }[] = [];

export function createModels(platform: Platform, client: TdClient): AppModels {
  const { preferences, settings, http } = platform;
  KeywordBlocker.shared.initialize(preferences);
  MusicPlayerController.shared.initialize(preferences);
  ChatModelServices.install({
    ghostMode: GhostModeController.shared,
    keywordBlocker: KeywordBlocker.shared,
  });
  ChatStores.install(client, ChatModelServices.shared.keywordBlocker);
  ReadLaterStore.shared.initialize(preferences);
  const backups = new AccountBackupService(client, platform);
  const auth = new AuthManager({
    client,
    backups,
    reviewCodes: new ReviewLoginCodeService(http, settings),
    hasBuildCredentials: settings.allowBuiltInCredentials && settings.apiId > 0 && settings.apiHash !== "",
  });
  const accounts = new AccountStore({
    client,
    preferences,
    backups,
    resetStores: () => {
      for (const store of accountBound) store.reset();
    },
  });
  const connection = new ConnectionStatus(client);
  const theme = new ThemeController(preferences);
  CleanModeController.shared.initialize(preferences, theme);
  GhostModeController.shared.initialize(preferences);
  AppLockController.shared.initialize(preferences);
  AutoDownloadMediaController.shared.initialize(preferences);
  const locale = new AppLocaleController(preferences);
  const summaries = new SummaryController(platform);
  const dailySummaries = new DailySummaryStore(preferences, client);
  return {
    platform,
    client,
    connection,
    theme,
    locale,
    auth,
    accounts,
    backups,
    translation: new TranslationController(preferences, settings.lingvaUrl),
    appIcons: new AppIconController(preferences, windowIcon(preferences)),
    summaries,
    dailySummaries,
    dailySummaryScheduler: new DailySummaryScheduler(dailySummaries, summaries, theme),
    drawer: new DrawerController(),
  };
}
