import { expect, it, vi } from "vitest";
import { SimulatedBindings } from "../../simulator/testing/SimulatedBindings.ts";
import { installPlatform } from "../platform/Platform.ts";
import { createTestPlatform } from "../platform/testing/createTestPlatform.ts";
import { TdClient } from "../tdlib/TdClient.ts";
import { AppIconBadge } from "./badge/AppIconBadge.ts";
import { createModels } from "./createModels.ts";
import { startServices } from "./startServices.ts";

it("starts everything in its order", () => {
  const platform = createTestPlatform();
  installPlatform(platform);
  const client = new TdClient(new SimulatedBindings(), platform);
  const models = createModels(platform, client);
  const order: string[] = [];
  const record = <T extends object>(name: string, object: T, method: keyof T & string) => {
    vi.spyOn(object as Record<string, () => unknown>, method).mockImplementation(() => {
      order.push(name);
      return Promise.resolve();
    });
  };
  record("daily summaries", models.dailySummaryScheduler, "start");
  record("icon badge", AppIconBadge.prototype, "start");
  record("unread counts", models.unread, "start");
  record("proxy switch", models.proxyAutoSwitch, "ensureStarted");
  record("notifications", models.notifications, "start");
  record("half-made accounts", models.accounts, "recoverPendingAddOnStartup");
  record("icon", models.appIcons, "initialize");
  record("Telegram's texts", models.telegramLanguage, "start");
  record("sign-in and TDLib", models.auth, "start");
  record("downloads", models.autoDownload, "start");
  record("emoji font", models.theme, "loadSelectedEmojiFontIfAvailable");

  startServices(models);

  expect(order).toEqual([
    "emoji font",
    "downloads",
    "sign-in and TDLib",
    "Telegram's texts",
    "icon",
    "half-made accounts",
    "notifications",
    "proxy switch",
    "unread counts",
    "icon badge",
    "daily summaries",
  ]);
});
