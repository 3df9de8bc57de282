import type { BadgeCount } from "../app/badge/BadgeCount.ts";
import type { UnreadBadgeModel } from "../app/badge/UnreadBadgeModel.ts";
import type { AccountBackupService } from "../auth/AccountBackupService.ts";
import type { AccountStore } from "../auth/AccountStore.ts";
import type { AuthManager } from "../auth/AuthManager.ts";
import type { DrawerController } from "../components/DrawerController.ts";
import type { AppLocaleController } from "../l10n/AppLocaleController.ts";
import type { TelegramLanguageController } from "../l10n/telegram/TelegramLanguageController.ts";
import type { ChatDeepLinkController } from "../navigation/ChatDeepLinkController.ts";
import type { NotificationController } from "../notifications/NotificationController.ts";
import type { NativeChannels, Platform } from "../platform/Platform.ts";
import type { ReadLaterStore } from "../readLater/ReadLaterStore.ts";
import type { AutoDownloadMediaController } from "../settings/AutoDownloadMediaController.ts";
import type { AppIconController } from "../settings/appIcon/AppIconController.ts";
import type { AppLockController } from "../settings/protection/AppLockController.ts";
import type { CleanModeController } from "../settings/protection/CleanModeController.ts";
import type { GhostModeController } from "../settings/protection/GhostModeController.ts";
import type { TranslationController } from "../settings/translation/TranslationController.ts";
import type { DailySummaryScheduler } from "../summary/DailySummaryScheduler.ts";
import type { DailySummaryStore } from "../summary/DailySummaryStore.ts";
import type { SummaryController } from "../summary/SummaryController.ts";
import type { ConnectionStatus } from "../tdlib/connection/ConnectionStatus.ts";
import type { TdClient } from "../tdlib/TdClient.ts";
import type { ThemeController } from "../theme/ThemeController.ts";

/** What the whole program shares. It is made once and lives as long as the program. */
export interface AppModels {
  readonly platform: Platform;
  readonly client: TdClient;
  readonly connection: ConnectionStatus;
  readonly theme: ThemeController;
  readonly locale: AppLocaleController;
  readonly telegramLanguage: TelegramLanguageController;
  readonly auth: AuthManager;
  readonly accounts: AccountStore;
  readonly backups: AccountBackupService;
  readonly translation: TranslationController;
  readonly appIcons: AppIconController;
  readonly summaries: SummaryController;
  readonly dailySummaries: DailySummaryStore;
  readonly dailySummaryScheduler: DailySummaryScheduler;
  readonly drawer: DrawerController;
  readonly unread: UnreadBadgeModel;
  readonly badge: BadgeCount;
  readonly chatDeepLinks: ChatDeepLinkController;
  readonly notifications: NotificationController;
  readonly autoDownload: AutoDownloadMediaController;
  readonly cleanMode: CleanModeController;
  readonly ghostMode: GhostModeController;
  readonly appLock: AppLockController;
  readonly readLater: ReadLaterStore;
  /** Icon and badge of the program's window. */
  readonly windowIcon: NativeChannels;
}
