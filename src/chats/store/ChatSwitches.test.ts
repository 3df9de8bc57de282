import { beforeEach, expect, it } from "vitest";
import { delay } from "../../base/timing.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";
import { archive, mainList, newChat, position, privateWith, startChats } from "./testing/startChats.ts";

let chats: Awaited<ReturnType<typeof startChats>>;
const ok = { "@type": "ok" };
const refusal = { "@type": "error", code: 400, message: "REFUSED" };
const row = () => chats.accounts.active.chats.find(10)!;
const switches = () => chats.accounts.active.chats.switches;
const tellPosition = (position: TdObject) =>
  chats.library.push({ "@type": "updateChatPosition", chat_id: 10, position });

beforeEach(async () => {
  chats = await startChats();
  chats.library.push(newChat(10, privateWith(10), [position(5)]));
});

it("ends in what was chosen last, and shows nothing else on the way", async () => {
  const shown = new Set<boolean>();
  chats.library.answer("toggleChatIsPinned", async ({ is_pinned }) => {
    await delay(1);
    tellPosition(position(is_pinned ? 99 : 5, mainList, { is_pinned }));
    shown.add(row().isPinned);
    return ok;
  });
  const first = switches().setPinned(10, true);
  expect(row().isPinned).toBe(true);
  await switches().setPinned(10, false);
  await first;
  expect(chats.library.requests("toggleChatIsPinned").map(({ is_pinned }) => is_pinned)).toEqual([
    true,
    false,
  ]);
  expect([...shown, row().isPinned]).toEqual([false, false]);
});

it("puts back what TDLib told before Telegram refused it", async () => {
  chats.library.answer("addChatToList", () => {
    tellPosition(position(0));
    tellPosition(position(5, archive));
    return refusal;
  });
  const moved = switches().setArchived(10, true);
  expect(row()).toMatchObject({ mainOrder: 0n, archiveOrder: 5n });
  await expect(moved).rejects.toThrow("REFUSED");
  expect(row()).toMatchObject({ mainOrder: 5n, archiveOrder: 0n });
});

it("keeps the news that came while a refused request was under way", async () => {
  chats.library.answer("addChatToList", () => {
    tellPosition(position(9));
    return refusal;
  });
  await expect(switches().setArchived(10, true)).rejects.toThrow("REFUSED");
  expect(row()).toMatchObject({ mainOrder: 9n, archiveOrder: 0n });
});

it.each([
  ["heard", 0],
  ["muted", 99],
])("changes nothing but the mute, and follows all chats again that are %s", async (_, mute_for) => {
  const settings = {
    "@type": "chatNotificationSettings",
    use_default_mute_for: true,
    mute_for: 0,
    sound_id: "77",
    show_preview: true,
  };
  let held: TdObject = settings;
  chats.library
    .answer("getChat", () => ({ "@type": "chat", id: 10, notification_settings: held }))
    .answer("setChatNotificationSettings", ({ notification_settings }) => {
      held = notification_settings as TdObject;
      return ok;
    });
  chats.library.push({
    "@type": "updateScopeNotificationSettings",
    scope: { "@type": "notificationSettingsScopePrivateChats" },
    notification_settings: { mute_for },
  });
  const areMuted = mute_for > 0;
  await switches().setMuted(10, !areMuted);
  await switches().setMuted(10, areMuted);
  const told = chats.library.requests("setChatNotificationSettings");
  expect(told.map(({ notification_settings }) => notification_settings)).toEqual([
    { ...settings, use_default_mute_for: false, mute_for: areMuted ? 0 : 2_147_483_647 },
    settings,
  ]);
  // Before anything is told.
  await Promise.all([switches().setMuted(10, true), switches().setMuted(10, false)]);
  expect(held).toEqual(areMuted ? { ...settings, use_default_mute_for: false } : settings);
});
