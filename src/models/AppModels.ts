import type { InputMessageContent$Input } from "../../protocol/generated/td.ts";
import type { ChannelAds } from "../ads/ChannelAds.tsx";
import type { OpenAccounts } from "../app/accounts/OpenAccounts.ts";
import type { BadgeCount } from "../app/badge/BadgeCount.ts";
import type { UnreadBadgeModel } from "../app/badge/UnreadBadgeModel.ts";
import type { AppReviewPrompt } from "../app/prompts/AppReviewPrompt.ts";
import type { GrowthFeaturesPrompt } from "../app/prompts/GrowthFeaturesPrompt.tsx";
import type { ServiceNotices } from "../app/prompts/ServiceNotices.ts";
import type { AccountBackupService } from "../auth/AccountBackupService.ts";
import type { AccountStore } from "../auth/AccountStore.ts";
import type { AuthManager } from "../auth/AuthManager.ts";
import type { CallManager } from "../calls/manager/CallManager.ts";
import type { LinkOpener } from "../chat/links/LinkOpener.ts";
import type { DrawerController } from "../components/DrawerController.ts";
import type { AppLocaleController } from "../l10n/AppLocaleController.ts";
import type { TelegramLanguageController } from "../l10n/telegram/TelegramLanguageController.ts";
import type { MusicPlayerController } from "../media/sound/MusicPlayerController.ts";
import type { VideoPlayback } from "../media/video/VideoPlayback.tsx";
import type { MiniAppLauncher } from "../miniApps/MiniAppLauncher.ts";
import type { Navigator } from "../navigation/Navigator.ts";
import type { NotificationController } from "../notifications/NotificationController.ts";
import type { Platform } from "../platform/Platform.ts";
import type { AutoDownloadMediaController } from "../settings/AutoDownloadMediaController.ts";
import type { AppIconController } from "../settings/appIcon/AppIconController.ts";
import type { WindowIcon } from "../settings/appIcon/windowIcon.ts";
import type { KeywordBlocker } from "../settings/keywords/KeywordBlocker.ts";
import type { AppLockController } from "../settings/protection/AppLockController.ts";
import type { CleanModeController } from "../settings/protection/CleanModeController.ts";
import type { GhostModeController } from "../settings/protection/GhostModeController.ts";
import type { ProxyCatalog } from "../settings/proxy/ProxyCatalog.ts";
import type { ProxyAutoSwitch } from "../settings/proxy/rescue/ProxyAutoSwitch.ts";
import type { TranslationController } from "../settings/translation/TranslationController.ts";
import type { Translator } from "../settings/translation/Translator.ts";
import type { DailySummaryScheduler } from "../summary/DailySummaryScheduler.ts";
import type { SummaryController } from "../summary/SummaryController.ts";
import type { ConnectionStatus } from "../tdlib/connection/ConnectionStatus.ts";
import type { Proxies } from "../tdlib/connection/Proxies.ts";
import type { TdClient } from "../tdlib/TdClient.ts";
import type { ThemeController } from "../theme/ThemeController.ts";
import type { AppUpgrader } from "../update/AppUpgrader.ts";

/** What the whole program shares. It is made once and lives as long as the program. */
export interface AppModels {
  readonly platform: Platform;
  readonly client: TdClient;
  /** What belongs to each account; views have the active one's from `useAccount()`. */
  readonly openAccounts: OpenAccounts;
  readonly connection: ConnectionStatus;
  readonly theme: ThemeController;
  readonly locale: AppLocaleController;
  readonly telegramLanguage: TelegramLanguageController;
  readonly auth: AuthManager;
  readonly accounts: AccountStore;
  readonly backups: AccountBackupService;
  readonly translation: TranslationController;
  readonly translator: Translator;
  readonly appIcons: AppIconController;
  readonly summaries: SummaryController;
  /** Takes something that was made outside the chats to one that the user chooses. */
  readonly sendToChosenChat: (content: InputMessageContent$Input, navigator: Navigator) => Promise<void>;
  readonly dailySummaryScheduler: DailySummaryScheduler;
  readonly drawer: DrawerController;
  readonly unread: UnreadBadgeModel;
  readonly badge: BadgeCount;
  readonly notifications: NotificationController;
  readonly autoDownload: AutoDownloadMediaController;
  readonly cleanMode: CleanModeController;
  readonly ghostMode: GhostModeController;
  readonly appLock: AppLockController;
  readonly keywordBlocker: KeywordBlocker;
  readonly proxies: Proxies;
  readonly proxyCatalog: ProxyCatalog;
  readonly proxyAutoSwitch: ProxyAutoSwitch;
  /** Follows every link that is tapped. */
  readonly links: LinkOpener;
  readonly miniApps: MiniAppLauncher;
  /** The video that plays, wherever that is. */
  readonly video: VideoPlayback;
  readonly music: MusicPlayerController;
  /** Undefined in a build that has none. */
  readonly ads?: ChannelAds;
  /** Calls people, and holds the call that there is. */
  readonly calls: CallManager;
  readonly reviewPrompt: AppReviewPrompt;
  readonly featuresPrompt: GrowthFeaturesPrompt;
  readonly serviceNotices: ServiceNotices;
  readonly upgrader: AppUpgrader;
  /** Icon and badge of the program's window. */
  readonly windowIcon: WindowIcon;
}
