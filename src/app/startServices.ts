import { reportError } from "../base/reportError.ts";
import type { AppModels } from "../models/AppModels.ts";
import { ProxyAutoSwitch } from "../settings/proxy/rescue/ProxyAutoSwitch.ts";
import { AppIconBadge } from "./badge/AppIconBadge.ts";
import { closeForStrangers } from "./closeForStrangers.ts";

/**
 * Starts what runs from the beginning. The order matters: settings are read before TDLib starts, and
 * everything that listens to it is there before it tells things that it tells only once. Nothing is
 * waited for.
 */
export function startServices(models: AppModels): void {
  const { preferences } = models.platform;
  const inBackground = (work: Promise<unknown>) => void work.catch(reportError);
  models.cleanMode.initialize(preferences, models.theme);
  models.ghostMode.initialize(preferences);
  models.appLock.initialize(preferences);
  closeForStrangers(models.appLock);
  inBackground(models.theme.loadSelectedEmojiFontIfAvailable());
  models.autoDownload.initialize(preferences);
  inBackground(models.auth.start());
  inBackground(models.telegramLanguage.initialize(preferences));
  inBackground(models.appIcons.initialize());
  inBackground(models.accounts.recoverPendingAddOnStartup(models.auth));
  inBackground(models.notifications.start());
  inBackground(ProxyAutoSwitch.shared.ensureStarted());
  models.unread.start();
  inBackground(AppIconBadge.shared.start(models.badge, models.windowIcon));
  models.dailySummaryScheduler.start();
}
