import { createAds } from "../ads/createAds.ts";
import { AccountBackupService } from "../auth/AccountBackupService.ts";
import { AccountStore } from "../auth/AccountStore.ts";
import { AuthManager } from "../auth/AuthManager.ts";
import { ReviewLoginCodeService } from "../auth/ReviewLoginCodeService.ts";
import { WebMediaEngine } from "../calls/engine/WebMediaEngine.ts";
import { CallManager } from "../calls/manager/CallManager.ts";
import { CallRingtonePlayer } from "../calls/tones/CallRingtonePlayer.ts";
import { forwardToChosenChat } from "../chat/forwardToChosenChat.ts";
import { LinkOpener } from "../chat/links/LinkOpener.ts";
import type { PrepareLocalMedia } from "../chat/model/ChatModelServices.ts";
import { postOutbox } from "../chat/model/outbox/postOutbox.ts";
import { unsentWords } from "../chat/model/writing/unsentWords.ts";
import { sendToChosenChat } from "../chat/sendToChosenChat.ts";
import { tellNotSent } from "../chat/tellNotSent.ts";
import { DrawerController } from "../components/DrawerController.ts";
import { AppLocaleController } from "../l10n/AppLocaleController.ts";
import { TelegramLanguageController } from "../l10n/telegram/TelegramLanguageController.ts";
import { MusicPlayerController } from "../media/sound/MusicPlayerController.ts";
import { VideoPlayer } from "../media/video/player/VideoPlayer.ts";
import { VideoPlayback } from "../media/video/VideoPlayback.tsx";
import { MiniAppLauncher } from "../miniApps/MiniAppLauncher.ts";
import type { AppModels } from "../models/AppModels.ts";
import { BrowserNotifications } from "../notifications/BrowserNotifications.ts";
import { NotificationController } from "../notifications/NotificationController.ts";

import { playSavedSound } from "../notifications/playSavedSound.ts";

import { lifecycleNow, listenToLifecycle } from "../platform/AppLifecycle.ts";

import type { Platform } from "../platform/Platform.ts";
import { AutoDownloadMediaController } from "../settings/AutoDownloadMediaController.ts";
import { AppIconController } from "../settings/appIcon/AppIconController.ts";
import { windowIcon } from "../settings/appIcon/windowIcon.ts";
import { KeywordBlocker } from "../settings/keywords/KeywordBlocker.ts";
import { AppLockController } from "../settings/protection/AppLockController.ts";
import { CleanModeController } from "../settings/protection/CleanModeController.ts";
import { GhostModeController } from "../settings/protection/GhostModeController.ts";
import { ProxyCatalog } from "../settings/proxy/ProxyCatalog.ts";
import { ProxyAutoSwitch } from "../settings/proxy/rescue/ProxyAutoSwitch.ts";
import { TranslationController } from "../settings/translation/TranslationController.ts";
import { Translator } from "../settings/translation/Translator.ts";
import { DailySummaryScheduler } from "../summary/DailySummaryScheduler.ts";
import { SummaryController } from "../summary/SummaryController.ts";
import { tellDailySummaryFailure } from "../summary/tellDailySummaryFailure.ts";
import { ConnectionStatus } from "../tdlib/connection/ConnectionStatus.ts";
import { Proxies } from "../tdlib/connection/Proxies.ts";
import { deleteSentFiles } from "../tdlib/files/deleteSentFiles.ts";
import type { TdClient } from "../tdlib/TdClient.ts";
import { ThemeController } from "../theme/ThemeController.ts";
import { AppUpgrader } from "../update/AppUpgrader.ts";
import { createAccount } from "./accounts/createAccount.ts";
import { OpenAccounts } from "./accounts/OpenAccounts.ts";
import { BadgeCount } from "./badge/BadgeCount.ts";
import { UnreadBadgeModel } from "./badge/UnreadBadgeModel.ts";
import { hideAccounts } from "./hideAccounts.ts";
import { AppReviewPrompt } from "./prompts/AppReviewPrompt.ts";
import { GrowthFeaturesPrompt } from "./prompts/GrowthFeaturesPrompt.tsx";
import { quietMoment } from "./prompts/quietMoment.ts";
import { ServiceNotices } from "./prompts/ServiceNotices.ts";

const prepareLocalMedia: PrepareLocalMedia = async (...item) => {
  const { prepareLocalMedia } = await import("../chat/composer/attachments/prepare/prepareLocalMedia.ts");
  return prepareLocalMedia(...item);
};

/** Makes everything that the program shares. Nothing here asks TDLib yet. */
export function createModels(platform: Platform, client: TdClient): AppModels {
  const { preferences, settings, http } = platform;
  const keywordBlocker = new KeywordBlocker(preferences);
  const theme = new ThemeController(preferences);
  const appLock = new AppLockController(preferences);
  hideAccounts(appLock, client);
  const summaries = new SummaryController(platform);
  const openAccounts = new OpenAccounts(client, (td) => {
    deleteSentFiles(td, platform);
    const isOnDisk = (path: string) => platform.files.exists(path);
    const account = createAccount(td, keywordBlocker, prepareLocalMedia, isOnDisk);
    tellNotSent(account);
    return account;
  });

  const backups = new AccountBackupService(client, platform);
  const auth = new AuthManager({
    client,
    backups,
    reviewCodes: new ReviewLoginCodeService(http, settings),
    preferences,
    hasBuildCredentials: settings.allowBuiltInCredentials && settings.apiId > 0 && settings.apiHash !== "",
  });
  const icon = windowIcon(preferences);
  const appIcons = new AppIconController(preferences, icon["zelk/app_icon"]);
  const translation = new TranslationController(preferences, settings.lingvaUrl);
  const unread = new UnreadBadgeModel(client);
  const miniApps = new MiniAppLauncher({ platform, theme, account: () => openAccounts.active.td });
  const cleanMode = new CleanModeController(preferences, theme, keywordBlocker);
  const proxies = new Proxies(client, preferences);
  const proxyCatalog = new ProxyCatalog(platform);
  const calls = new CallManager({
    client,
    newEngine: (events) => new WebMediaEngine(events, settings.callRelay),
    tones: new CallRingtonePlayer(),
    isDecoy: () => appLock.decoyMode,
  });
  const isCovered = () => appLock.locked || appLock.decoyMode || Boolean(calls.call);
  const accounts = new AccountStore({ client, preferences, backups, unsentWords });
  const connection = new ConnectionStatus(client);
  const untilQuiet = () => quietMoment(isCovered);
  return {
    platform,
    client,
    openAccounts,
    connection,
    theme,
    locale: new AppLocaleController(preferences),
    telegramLanguage: new TelegramLanguageController(client, preferences),
    auth,
    accounts,
    backups,
    translation,
    translator: new Translator(translation, platform),
    appIcons,
    summaries,
    sendToChosenChat: (content, navigator) => sendToChosenChat(openAccounts.active, navigator, content),
    dailySummaryScheduler: new DailySummaryScheduler({
      client,
      connection,
      account: () => openAccounts.of(client.activeAccount),
      outbox: postOutbox,
      platform,
      summaries,
      draw: async (content) => {
        const { buildSummarySharePng } = await import("../summary/card/buildSummarySharePng.ts");
        return buildSummarySharePng(content, theme);
      },
      listenToLifecycle,
      tellFailure: (failure) => void untilQuiet().then(() => tellDailySummaryFailure(failure)),
    }),
    drawer: new DrawerController(),
    unread,
    badge: new BadgeCount(unread, theme, appLock),
    notifications: new NotificationController({
      client,
      accountOf: (td) => openAccounts.of(td),
      showAccount: ({ slot }) => accounts.switchTo(slot, auth),
      notifications: new BrowserNotifications(),
      playSound: (td, id) => void playSavedSound(td, id),
      lifecycle: lifecycleNow,
      lock: appLock,
    }),
    autoDownload: new AutoDownloadMediaController(client, platform),
    cleanMode,
    ads: createAds(settings, cleanMode),
    ghostMode: new GhostModeController(preferences),
    appLock,
    keywordBlocker,
    proxies,
    proxyCatalog,
    proxyAutoSwitch: new ProxyAutoSwitch({ client, proxies, catalog: proxyCatalog, preferences }),
    miniApps,
    links: new LinkOpener({
      platform,
      miniApps,
      account: () => openAccounts.active,
      applyTheme: (pack) => pack.apply(theme, appIcons),
      offerProxy: async (proxy) => {
        const { offerProxy } = await import("../settings/proxy/offerProxy.tsx");
        await offerProxy(proxies, proxy);
      },
    }),
    video: new VideoPlayback({
      open: (session, place, onOver) =>
        new VideoPlayer(session, place, openAccounts.active, platform, onOver),
      forward: ({ chatId, messageId }, navigator) =>
        forwardToChosenChat(openAccounts.active, navigator, { chatId, messageIds: [messageId] }),
    }),
    music: new MusicPlayerController({ client, openAccounts }),
    calls,
    reviewPrompt: new AppReviewPrompt(untilQuiet),
    featuresPrompt: new GrowthFeaturesPrompt(untilQuiet),
    serviceNotices: new ServiceNotices(untilQuiet),
    upgrader: new AppUpgrader(untilQuiet),
    windowIcon: icon,
  };
}
