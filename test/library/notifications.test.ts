/*
 * Runs the notification controller on a real library client and records what it would show, while
 * other people write, read and post on the simulated Telegram. Each test sets up its chats, starts
 * following, then causes events and compares the recorded titles, texts and silence. Because
 * several expectations are that nothing appears, a later message that must appear is often used to
 * tell that the earlier ones have been dealt with.
 */
import { expect, it } from "vitest";
import { Broadcast } from "../../src/base/Broadcast.ts";
import type { LocalNotification } from "../../src/notifications/LocalNotifications.ts";
import { NotificationController } from "../../src/notifications/NotificationController.ts";
import { SnapshotPreferences } from "../../src/platform/Preferences.ts";
import { AppLockController } from "../../src/settings/protection/AppLockController.ts";
import type { TdAccount } from "../../src/tdlib/TdAccount.ts";
import { describeLibrary } from "../telegram/describeLibrary.ts";
import { Others } from "../telegram/Others.ts";
import { addDiscussion } from "../telegram/world/addDiscussion.ts";
import { openLibraryAccount } from "./openLibraryAccount.ts";
import { seeded } from "./seededAccount.ts";
import type { TestClient } from "./TestClient.ts";
import { withConnectedLibrary, withTown } from "./withLibrary.ts";

async function followNotifications(client: TestClient) {
  const account = openLibraryAccount(client);
  const shown: LocalNotification[] = [];
  // The controller gets a client with one account, which is also the active one. Of the
  // notifications, those shown are kept in the order of their arrival, while removals and taps go
  // nowhere.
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
    lifecycle: () => "paused",
    lock: new AppLockController(new SnapshotPreferences()),
  });
  await controller.start();
  // It is answered after what the controller has asked for.
  await client.query({ "@type": "getOption", name: "notification_group_count_max" });
  return { account, shown };
}

describeLibrary("notifications over the real library", () => {
  it("leave out what was read on another device while the line was down", () =>
    withConnectedLibrary(async (client, telegram) => {
      const { account, shown } = await followNotifications(client);
      const others = new Others(telegram);
      const anna = telegram.openChat("user", seeded.anna.id);
      const boris = telegram.openChat("user", seeded.boris.id);
      const bot = telegram.openChat("user", seeded.bot.id);

      // Listening starts before the line breaks, so that the change can't be missed. The messages
      // are sent only after it, when the library knows that it is cut off.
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
      // Two messages waited in each chat, yet each chat is told of once. The one read elsewhere is
      // absent, and the bot's is silent.
      expect(what).toEqual([
        ["Anna Berg", false],
        ["Helper Robot", true],
      ]);
    }));

  it("are quiet for what was sent so, ring for a reminder, and tell of a post once", () =>
    withTown(async (client, { account: telegram, ana, bob, others }) => {
      const { channel, group } = addDiscussion(telegram, 700, [ana.id, bob.id]);
      // As a member of the discussion group, the user also gets the copy of each channel post
      // there. "News" must still be told of once, for the channel.
      others.manage(group, telegram.me, (me) => me.join());
      const saved = telegram.openChat("user", telegram.me);
      await client.query({ "@type": "loadChats", chat_list: { "@type": "chatListMain" }, limit: 100 });
      const { shown } = await followNotifications(client);
      const told = () => shown.map(({ title, body, isSilent }) => [title, body, isSilent]);

      others.say(ana, ana.id, "For later", { isSilent: true });
      await expect.poll(told).toEqual([["Ana Lima", "For later", true]]);
      others.say(bob, bob.id, "Quick!");
      others.say(bob, bob.id, "No, it's nothing", { isSilent: true });
      // The two quick messages make one notification: it has the text of the second, but rings,
      // because the first wasn't sent silently.
      await expect.poll(told).toHaveLength(2);
      // A plain note to oneself is not told of. The scheduled one after it is, and makes the
      // third.
      others.say(saved, telegram.me, "Only a note");
      others.say(saved, telegram.me, "Dentist at three", { schedule: "was sent on time" });
      await expect.poll(told).toHaveLength(3);
      others.say(channel, -channel.id, "News");
      // Read right after it was sent, this must leave no trace: the fourth notification is the
      // channel's post.
      others.readElsewhere(bob, others.say(bob, bob.id, "Read at once"));
      await expect.poll(told).toHaveLength(4);
      // Once this one is shown, anything wrongly told of before it would be in the list too.
      others.say(bob, bob.id, "The last one");
      await expect.poll(() => told().at(-1)).toEqual(["Bob Bauer", "The last one", false]);
      expect(told().slice(1, -1)).toEqual([
        ["Bob Bauer", "No, it's nothing", false],
        ["Saved Messages", "Dentist at three", false],
        ["Daily", "News", false],
      ]);
    }));

  it("know that a chat is muted though TDLib hears of it only after the first message", () =>
    withTown(async (client, { ana, bob, others }) => {
      // The largest signed 32-bit number, so the mute can't run out during the test.
      ana.mutedUntil = 0x7fffffff;
      const { shown } = await followNotifications(client);
      others.say(ana, ana.id, "Psst");
      // Leaves time for a notification of the muted message to appear, if there were to be one,
      // before the next chat's message comes.
      await new Promise((resolve) => setTimeout(resolve, 1500));
      others.say(bob, bob.id, "Hello");
      await expect.poll(() => shown.map(({ body }) => body)).toEqual(["Hello"]);
    }));
});
