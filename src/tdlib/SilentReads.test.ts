import { expect, test } from "vitest";
import type * as td from "../../protocol/generated/td.ts";
import { SnapshotPreferences } from "../platform/Preferences.ts";
import { SilentReads } from "./SilentReads.ts";
import type { TdUpdate } from "./TdUpdate.ts";

const mainList = { "@type": "chatListMain" } as const;
const followsAll = { use_default_mute_for: true, mute_for: 0 } as td.chatNotificationSettings;
const privateChat = { "@type": "chatTypePrivate", user_id: 1 } as const;

test("what was taken for read too early counts again, and who asks once more hears nothing", () => {
  const reads = new SilentReads(new SnapshotPreferences(), () => {});
  const leave = (left_count: number) =>
    reads.read({
      "@type": "zelkReadSilently",
      chat_id: 1,
      message_id: 7,
      told_message_id: 2,
      unread_count: 65,
      left_count,
      chat_type: privateChat,
      notification_settings: followsAll,
      chat_lists: [mainList],
    });
  const shown = (unread_count: number) => ({
    "@type": "updateChatReadInbox",
    chat_id: 1,
    last_read_inbox_message_id: 7,
    unread_count,
  });
  expect(leave(50)).toEqual([shown(50)]);
  expect(leave(50)).toEqual([]);
  expect(leave(65)).toEqual([shown(65)]);
  // Nobody left more unread than Telegram counts.
  expect(leave(70)).toEqual([]);
});

// Three were seen, and one came since.
test.each([
  { deleted: [8], left: 0 },
  { deleted: [5], left: 1 },
  { deleted: [5, 8], left: 0 },
  { deleted: [3, 5], left: 1 },
])("once $deleted are deleted, $left are unread", ({ deleted: message_ids, left }) => {
  const reads = new SilentReads(new SnapshotPreferences(), () => {});
  const place = { chat_id: 1, last_read_inbox_message_id: 2 };
  reads.read({
    "@type": "zelkReadSilently",
    chat_id: 1,
    message_id: 7,
    told_message_id: 2,
    unread_count: 3,
    left_count: 0,
    chat_type: privateChat,
    notification_settings: followsAll,
    chat_lists: [mainList],
  });
  const count = (unread_count: number): TdUpdate => ({
    "@type": "updateChatReadInbox",
    ...place,
    unread_count,
  });
  const heard = [
    count(4),
    ...message_ids.map((_, index) => count(3 - index)),
    {
      "@type": "updateDeleteMessages",
      chat_id: 1,
      message_ids,
      is_permanent: true,
      from_cache: false,
    } as TdUpdate,
  ].flatMap((update) => reads.correct(update));
  expect(heard.findLast((update) => update["@type"] === "updateChatReadInbox")?.unread_count).toBe(left);
});

test("only chats that are heard are taken off what counts, as they are muted by now", () => {
  const reads = new SilentReads(new SnapshotPreferences(), () => {});
  const hear = (update: object) =>
    reads
      .correct(update as TdUpdate)
      .flatMap((told) => ("unread_unmuted_count" in told ? told.unread_unmuted_count : []));
  const muteAll = (mute_for: number) =>
    hear({
      "@type": "updateScopeNotificationSettings",
      scope: { "@type": "notificationSettingsScopePrivateChats" },
      notification_settings: { mute_for },
    });
  const choose = (settings: object) =>
    hear({ "@type": "updateChatNotificationSettings", chat_id: 1, notification_settings: settings });
  muteAll(0);
  // Only the first changes with the chat.
  for (const chat_list of [mainList, { "@type": "chatListArchive" }])
    hear({ "@type": "updateUnreadMessageCount", chat_list, unread_count: 9, unread_unmuted_count: 9 });
  reads.read({
    "@type": "zelkReadSilently",
    chat_id: 1,
    message_id: 7,
    told_message_id: 2,
    unread_count: 4,
    left_count: 0,
    chat_type: privateChat,
    notification_settings: followsAll,
    chat_lists: [mainList],
  });
  expect(choose({ use_default_mute_for: false, mute_for: 99 })).toEqual([9]);
  expect(choose(followsAll)).toEqual([5]);
  expect(muteAll(99)).toEqual([9]);
  expect(choose({ use_default_mute_for: false, mute_for: 0 })).toEqual([5]);
});

test("the next run hides what was seen, and nothing that came after another device had read on", () => {
  const preferences = new SnapshotPreferences();
  const chat = {
    "@type": "chat",
    id: 1,
    type: privateChat,
    notification_settings: followsAll,
    chat_lists: [],
  } as unknown as td.chat;
  const run = () => new SilentReads(preferences, () => {});
  const shown = (reads: SilentReads, last_read_inbox_message_id: number, unread_count: number) => {
    const counts = { last_read_inbox_message_id, unread_count };
    const [told] = reads.correct({ "@type": "updateNewChat", chat: { ...chat, ...counts } });
    return told?.["@type"] === "updateNewChat" && told.chat.unread_count;
  };
  run().read({
    "@type": "zelkReadSilently",
    chat_id: 1,
    message_id: 7,
    told_message_id: 2,
    unread_count: 5,
    left_count: 0,
    chat_type: privateChat,
    notification_settings: followsAll,
    chat_lists: [],
  });
  expect(shown(run(), 2, 5)).toBe(0);
  expect(shown(run(), 2, 8)).toBe(3);
  expect(shown(run(), 9, 5)).toBe(5);
  // Telegram knows more than was kept from then on.
  expect(preferences.keys()).toEqual([]);
});
