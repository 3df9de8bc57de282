import { trustClock } from "../base/presentTime.ts";
import { reportError } from "../base/reportError.ts";
import { appOverlay } from "../components/overlay/Overlay.ts";
import { followCalendar } from "../l10n/calendar.ts";
import type { AppModels } from "../models/AppModels.ts";
import { followNetwork } from "../tdlib/connection/followNetwork.ts";
import { takeOldEntries } from "./accounts/takeOldEntries.ts";
import { AppIconBadge } from "./badge/AppIconBadge.ts";
import { closeForStrangers, closeWithAccount } from "./closeOverPages.ts";
import { guardSound } from "./guardSound.ts";
import { tellOfLogOuts } from "./tellOfLogOuts.ts";

/**
 * Starts what runs from the beginning. The order matters: everything that listens to TDLib is there before it
 * tells things that it tells only once. Nothing is waited for.
 */
export function startServices(models: AppModels): void {
  const inBackground = (work: Promise<unknown>) => void work.catch(reportError);
  trustClock(() => models.client.activeAccount.clock.milliseconds);
  followCalendar();
  followNetwork(models.platform.networkChanges, models.client);
  closeForStrangers(models);
  guardSound(models.appLock, models.music);
  closeWithAccount(models);
  const tellOfShownAccount = () => appOverlay.changeAccount(models.openAccounts.active.td);
  models.openAccounts.addListener(tellOfShownAccount);
  tellOfShownAccount();
  tellOfLogOuts(models.accounts, models.appLock);
  models.serviceNotices.start(models);
  inBackground(models.theme.loadSelectedEmojiFontIfAvailable());
  models.autoDownload.start();
  inBackground(models.auth.start());
  inBackground(takeOldEntries(models.platform.preferences, models.client));
  inBackground(models.telegramLanguage.start());
  inBackground(models.appIcons.initialize());
  inBackground(models.accounts.recoverPendingAddOnStartup(models.auth));
  inBackground(models.notifications.start());
  inBackground(models.proxyAutoSwitch.ensureStarted());
  models.calls.start();
  models.unread.start();
  inBackground(new AppIconBadge().start(models.badge, models.windowIcon["zelk/app_badge"]));
  models.dailySummaryScheduler.start();
  if (models.ads) inBackground(models.ads.start());
}
