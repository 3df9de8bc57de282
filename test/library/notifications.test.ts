import { expect, it } from "vitest";
import { Broadcast } from "../../src/base/Broadcast.ts";
import type { LocalNotification } from "../../src/notifications/LocalNotifications.ts";
import { NotificationController } from "../../src/notifications/NotificationController.ts";
import { SnapshotPreferences } from "../../src/platform/Preferences.ts";
import { AppLockController } from "../../src/settings/protection/AppLockController.ts";
import type { TdAccount } from "../../src/tdlib/TdAccount.ts";
import { describeLibrary } from "../telegram/describeLibrary.ts";
import { Others } from "../telegram/Others.ts";
import { openLibraryAccount } from "./openLibraryAccount.ts";
import { seeded } from "./seededAccount.ts";
import { withConnectedLibrary } from "./withLibrary.ts";

describeLibrary("notifications over the real library", () => {
  it("leave out what was read on another device while the line was down", () =>
    withConnectedLibrary(async (client, telegram) => {
      const account = openLibraryAccount(client);
      const shown: LocalNotification[] = [];
      const controller = new NotificationController({
        client: {
          accountOpened: new Broadcast<TdAccount>(),
          activeAccount: account.td,
          openAccounts: [account.td],
        },
        showAccount: () => {},
        accountOf: () => account,
        notifications: {
          requestPermission: async () => true,
          show: (notification) => void shown.push(notification),
          remove: () => {},
          onTap: () => {},
        },
        playSound: () => {},
        keywords: { matches: () => false },
        lifecycle: () => "paused",
        lock: new AppLockController(new SnapshotPreferences()),
      });
      await controller.start();
      const others = new Others(telegram);
      const anna = telegram.openChat("user", seeded.anna.id);
      const boris = telegram.openChat("user", seeded.boris.id);
      const bot = telegram.openChat("user", seeded.bot.id);

      const noticed = new Promise<void>((resolve) => {
        account.td.updates.listen((update) => update["@type"] === "updateConnectionState" && resolve());
      });
      const breakdown = telegram.line.breakDown();
      await noticed;
      for (const chat of [boris, anna, bot]) {
        others.say(chat, chat.id, "Are you there?");
        others.say(chat, chat.id, "Hello?");
      }
      others.readElsewhere(boris, boris.newest!);
      breakdown.end();
      await expect.poll(() => shown.length).toBeGreaterThan(1);
      const what = shown.map(({ title, isSilent }) => [title, isSilent]);
      expect(what).toEqual([
        ["Anna Berg", false],
        ["Helper Robot", true],
      ]);
    }));
});
