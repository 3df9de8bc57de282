import { AccountBackupService } from "../auth/AccountBackupService.ts";
import { AccountStore } from "../auth/AccountStore.ts";
import { AuthManager } from "../auth/AuthManager.ts";
import { ReviewLoginCodeService } from "../auth/ReviewLoginCodeService.ts";
import { connectThemeLinks } from "../chat/links/themeLinks.ts";
import { ChatModelServices } from "../chat/model/ChatModelServices.ts";
import { returnStrandedDrafts } from "../chat/model/sending/strandedDrafts.ts";
import { MusicPlayerController } from "../chat/music/MusicPlayerController.ts";
import { ChatStores } from "../chats/store/ChatStores.ts";
import { DrawerController } from "../components/DrawerController.ts";
import { AppLocaleController } from "../l10n/AppLocaleController.ts";
import { TelegramLanguageController } from "../l10n/telegram/TelegramLanguageController.ts";
import type { AppModels } from "../models/AppModels.ts";
import { ChatDeepLinkController } from "../navigation/ChatDeepLinkController.ts";
import { BrowserNotifications } from "../notifications/BrowserNotifications.ts";
import { NotificationController } from "../notifications/NotificationController.ts";
import { lifecycleState } from "../platform/AppLifecycle.ts";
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
import { CustomEmojiCenter } from "../stickers/emoji/CustomEmojiCenter.ts";
import { EmojiStore } from "../stickers/stores/EmojiStore.ts";
import { StickerStore } from "../stickers/stores/StickerStore.ts";
import { DailySummaryScheduler } from "../summary/DailySummaryScheduler.ts";
import { DailySummaryStore } from "../summary/DailySummaryStore.ts";
import { SummaryController } from "../summary/SummaryController.ts";
import { ConnectionStatus } from "../tdlib/connection/ConnectionStatus.ts";
import type { TdClient } from "../tdlib/TdClient.ts";
import { ThemeController } from "../theme/ThemeController.ts";
import { BadgeCount } from "./badge/BadgeCount.ts";
import { UnreadBadgeModel } from "./badge/UnreadBadgeModel.ts";

/** Stores whose content belongs to one account: they forget it when another one becomes active. */
const accountBound: readonly { reset(): void }[] = [
  CustomEmojiCenter.shared,
  EmojiStore.shared,
  StickerStore.shared,
];

export function createModels(platform: Platform, client: TdClient): AppModels {
  const { preferences, settings, http } = platform;
  KeywordBlocker.shared.initialize(preferences);
  MusicPlayerController.shared.initialize(preferences);
  ChatModelServices.install({
    ghostMode: GhostModeController.shared,
    keywordBlocker: KeywordBlocker.shared,
  });
  ChatStores.install(client, ChatModelServices.shared.keywordBlocker);
  returnStrandedDrafts(client);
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
  const icon = windowIcon(preferences);
  const appIcons = new AppIconController(preferences, icon);
  connectThemeLinks((pack) => pack.apply(theme, appIcons));
  const locale = new AppLocaleController(preferences);
  const summaries = new SummaryController(platform);
  const unread = new UnreadBadgeModel(client);
  const chatDeepLinks = ChatDeepLinkController.shared;
  const dailySummaries = new DailySummaryStore(preferences, client);
  return {
    platform,
    client,
    connection,
    theme,
    locale,
    telegramLanguage: TelegramLanguageController.shared,
    auth,
    accounts,
    backups,
    translation: new TranslationController(preferences, settings.lingvaUrl),
    appIcons,
    summaries,
    dailySummaries,
    dailySummaryScheduler: new DailySummaryScheduler(dailySummaries, summaries, theme),
    drawer: new DrawerController(),
    unread,
    badge: new BadgeCount(unread, theme),
    chatDeepLinks,
    notifications: new NotificationController({
      client,
      notifications: new BrowserNotifications(),
      deepLinks: chatDeepLinks,
      keywords: KeywordBlocker.shared,
      lifecycle: lifecycleState,
    }),
    autoDownload: AutoDownloadMediaController.shared,
    cleanMode: CleanModeController.shared,
    ghostMode: GhostModeController.shared,
    appLock: AppLockController.shared,
    readLater: ReadLaterStore.shared,
    windowIcon: icon,
  };
}
