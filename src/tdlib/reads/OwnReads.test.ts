import { expect, test } from "vitest";
import type * as td from "../../../protocol/generated/td.ts";
import { delay } from "../../base/timing.ts";
import { SnapshotPreferences } from "../../platform/Preferences.ts";
import { messageIdStep } from "../messageIdStep.ts";
import type { TdAccount } from "../TdAccount.ts";
import { TdError } from "../TdError.ts";
import type { TdUpdate } from "../TdUpdate.ts";
import { OwnReads } from "./OwnReads.ts";

const mainList = { "@type": "chatListMain" } as const;
const followsAll = { use_default_mute_for: true, mute_for: 0 } as td.chatNotificationSettings;
const place = { chat_id: 1 } as const;

/** A chat that Telegram has read up to message 2, and what the program hears of it. */
function begin(
  unread_count: number,
  preferences = new SnapshotPreferences(),
  last_read_inbox_message_id = 2,
) {
  const heard: TdUpdate[] = [];
  /** What others wrote, as far as TDLib has it. */
  const messages: object[] = [];
  const emitLocalUpdate = (update: TdUpdate) => void heard.push(update);
  const asked: { readonly "@type": string; readonly message_id?: number }[] = [];
  const answers: Record<string, (request: (typeof asked)[number]) => object> = {};
  const query = async (request: (typeof asked)[number]) => {
    asked.push(request);
    return answers[request["@type"]]?.(request) ?? { messages: messages.splice(0) };
  };
  const reads = new OwnReads({ preferences, emitLocalUpdate, query } as unknown as TdAccount);
  const hear = (...updates: object[]) => {
    for (const update of updates) heard.push(...reads.correct(update as TdUpdate));
    return heard.splice(0);
  };
  const chat = {
    "@type": "chat",
    id: 1,
    type: { "@type": "chatTypePrivate", user_id: 1 },
    notification_settings: followsAll,
    chat_lists: [mainList],
    last_read_inbox_message_id,
    unread_count,
  };
  const [first] = hear({ "@type": "updateNewChat", chat });
  const shown = first?.["@type"] === "updateNewChat" && first.chat.unread_count;
  const leave = async (left: number, to: number, ids: readonly number[] = []) => {
    messages.push(...ids.toReversed().map((id) => ({ id, is_outgoing: false })));
    reads.leave(1, left, to);
    await delay(0);
    return heard.splice(0);
  };
  return { reads, hear, leave, shown, asked, answers };
}

const counted = (unread_count: number, last_read_inbox_message_id = 2) => ({
  "@type": "updateChatReadInbox",
  ...place,
  last_read_inbox_message_id,
  unread_count,
});
const deleted = (...message_ids: number[]) => ({
  "@type": "updateDeleteMessages",
  ...place,
  message_ids,
  is_permanent: true,
  from_cache: false,
});
const unreadIn = (updates: readonly TdUpdate[]) =>
  updates.findLast((update) => update["@type"] === "updateChatReadInbox")?.unread_count;

test("what was taken for read too early counts again, and who asks once more hears nothing", async () => {
  const { leave } = begin(65);
  expect(await leave(50, 7)).toEqual([counted(50, 7)]);
  expect(await leave(50, 7)).toEqual([]);
  expect(await leave(65, 7)).toEqual([counted(65, 7)]);
  // Nobody left more unread than Telegram counts.
  expect(await leave(70, 7)).toEqual([]);
});

// Three were seen, and one came since.
test.each([
  { gone: [8], left: 0 },
  { gone: [5], left: 1 },
  { gone: [5, 8], left: 0 },
  { gone: [3, 5], left: 1 },
])("once $gone are deleted, $left are unread", async ({ gone, left }) => {
  const counts = gone.map((_, index) => counted(3 - index));
  for (const seen of [[3, 5, 7], []]) {
    const { leave, hear } = begin(3);
    await leave(0, 7, seen);
    expect(unreadIn(hear(counted(4), ...counts, deleted(...gone)))).toBe(left);
  }
});

test.each([
  ["some of it was deleted, which is counted later", [counted(4), deleted(5), counted(3)], 1],
  ["another device read some of it and somebody wrote", [counted(5, 4)], 3],
  ["another device read all and somebody wrote", [counted(2, 9)], 2],
])("what was read stays read, and nothing else, when %s", async (_, updates, expected) => {
  const { leave, hear } = begin(3);
  await leave(0, 7, [3, 5, 7]);
  expect(unreadIn(hear(...updates))).toBe(expected);
});

test("what others deleted while there was no line isn't taken for read on another device", async () => {
  const { leave, hear } = begin(14, undefined, 60 * messageIdStep);
  await leave(5, 69 * messageIdStep);
  // Four were read there, and two of the new ones are gone.
  expect(unreadIn(hear(counted(8, 64 * messageIdStep)))).toBe(3);
});

test("only chats that are heard are taken off what counts, as they are muted by now", async () => {
  const { hear, leave } = begin(4);
  const counts = (updates: readonly TdUpdate[]) =>
    updates.flatMap((told) => ("unread_unmuted_count" in told ? told.unread_unmuted_count : []));
  const muteAll = (mute_for: number) =>
    counts(
      hear({
        "@type": "updateScopeNotificationSettings",
        scope: { "@type": "notificationSettingsScopePrivateChats" },
        notification_settings: { mute_for },
      }),
    );
  const choose = (notification_settings: object) =>
    counts(hear({ "@type": "updateChatNotificationSettings", ...place, notification_settings }));
  muteAll(0);
  // Only the first changes with the chat.
  for (const chat_list of [mainList, { "@type": "chatListArchive" }])
    hear({ "@type": "updateUnreadMessageCount", chat_list, unread_count: 9, unread_unmuted_count: 9 });
  await leave(0, 7);
  expect(choose({ use_default_mute_for: false, mute_for: 99 })).toEqual([9]);
  expect(choose(followsAll)).toEqual([5]);
  expect(muteAll(99)).toEqual([9]);
  expect(choose({ use_default_mute_for: false, mute_for: 0 })).toEqual([5]);
});

test("a chat in which Telegram counts nothing any more isn't taken off the number of unread chats", async () => {
  const { hear, leave } = begin(4);
  await leave(0, 7);
  hear(counted(0));
  const told = { "@type": "updateUnreadChatCount", chat_list: mainList, unread_unmuted_count: 1 };
  expect(hear(told)).toEqual([told]);
});

test("a chat that was read in secret counts among the unread ones as long as it is marked", async () => {
  const { hear, leave } = begin(4);
  await leave(0, 7);
  const told = { "@type": "updateUnreadChatCount", chat_list: mainList, unread_unmuted_count: 1 };
  const none = { ...told, unread_unmuted_count: 0 };
  expect(hear(told)).toEqual([none]);
  const mark = (is_marked_as_unread: boolean) => ({
    "@type": "updateChatIsMarkedAsUnread",
    ...place,
    is_marked_as_unread,
  });
  expect(hear(mark(true))).toEqual([mark(true), told]);
  expect(hear(mark(false))).toEqual([mark(false), none]);
});

test("the next run hides what was seen, and nothing that came after another device had read on", async () => {
  const preferences = new SnapshotPreferences();
  await begin(5, preferences).leave(0, 7);
  expect(begin(5, preferences).shown).toBe(0);
  expect(begin(8, preferences).shown).toBe(3);
  expect(begin(5, preferences, 9).shown).toBe(5);
  // Telegram knows more than was kept from then on.
  expect(preferences.keys()).toEqual([]);
});

const topic = (last_read_inbox_message_id: number, unread_count: number) =>
  ({
    "@type": "forumTopic",
    info: { chat_id: 1, forum_topic_id: 5 },
    last_read_inbox_message_id: last_read_inbox_message_id * messageIdStep,
    unread_count,
  }) as const;

test("once another device has read most of what was seen in a topic, nothing new is hidden", () => {
  const { reads } = begin(9);
  const [first, last] = [20 * messageIdStep, 24 * messageIdStep];
  reads.readTopic(1, 5, first, 8, [first]);
  expect(reads.correctAnswer(topic(18, 6))).toMatchObject({ unread_count: 4 });
  reads.readTopic(1, 5, last, 1, [last]);
  // 21 to 23 were written in other topics.
  expect(reads.correctAnswer(topic(20, 5))).toMatchObject({ unread_count: 4 });
});

test("once others delete what was read in a topic, its forum has no less unread", async () => {
  const { reads, hear, leave } = begin(9);
  reads.readTopic(1, 5, 7, 2, [5, 7]);
  expect(unreadIn(await leave(7, 0))).toBe(7);
  expect(unreadIn(hear(deleted(5), counted(8)))).toBe(7);
});

test("Telegram hears what was read in a topic though others delete the last message of it meanwhile", async () => {
  const { reads, hear, asked, answers } = begin(9);
  reads.readTopic(1, 5, 7, 2, [5, 7]);
  answers.getMessage = ({ message_id }) => {
    if (message_id !== 7) return {};
    hear(deleted(7));
    throw new TdError(404, "Not Found");
  };
  await reads.tell(reads.find(1, 5)!);
  expect(asked.at(-1)).toMatchObject({ "@type": "viewMessages", message_ids: [5] });
});
