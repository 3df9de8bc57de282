import { expect, it } from "vitest";
import { Broadcast } from "../../base/Broadcast.ts";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { SnapshotPreferences } from "../../platform/Preferences.ts";
import { ThemeController } from "../../theme/ThemeController.ts";
import { AppIconBadge } from "./AppIconBadge.ts";
import { BadgeCount } from "./BadgeCount.ts";
import { UnreadBadgeModel } from "./UnreadBadgeModel.ts";

it("shows the active account's count, by messages or chats, and sends the icon only changes", async () => {
  const changes = new Broadcast<void>();
  const counts = [
    { chatCount: 0, messageCount: 0 },
    { chatCount: 2, messageCount: 9 },
  ];
  const client = { activeSlot: 0, changes, unreadCountsForActiveSlot: () => counts[client.activeSlot]! };
  const theme = new ThemeController(new SnapshotPreferences());
  const lock = Object.assign(new ChangeNotifier(), { decoyMode: false, hasDecoyPin: false, locked: true });
  const unread = new UnreadBadgeModel(client);
  const sent: number[] = [];
  unread.start();
  await new AppIconBadge().start(new BadgeCount(unread, theme, lock), {
    setBadge: async ({ count }) => void sent.push(count),
  });
  client.activeSlot = 1;
  changes.add();
  changes.add();
  theme.unreadBadgeMode = "chats";
  for (const state of [{ hasDecoyPin: true }, { locked: false }, { decoyMode: true }]) {
    Object.assign(lock, state);
    lock.notifyListeners();
  }
  expect(sent).toEqual([0, 9, 2, 0, 2, 0]);
});
