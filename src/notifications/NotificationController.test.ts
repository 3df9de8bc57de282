import { beforeEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { nothingBlocked, openTestAccounts } from "../app/testing/openTestAccounts.ts";
import { ChangeNotifier } from "../base/ChangeNotifier.ts";
import { group, newChat, privateWith, supergroup } from "../chats/store/testing/startChats.ts";
import type { LifecycleState } from "../platform/AppLifecycle.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";
import type { TdClient } from "../tdlib/TdClient.ts";
import type { ScriptedBindings } from "../tdlib/testing/ScriptedBindings.ts";
import { startTestClient } from "../tdlib/testing/startTestClient.ts";
import { type LocalNotification, NotificationsRefusedError } from "./LocalNotifications.ts";
import { NotificationController } from "./NotificationController.ts";

let library: ScriptedBindings;
let client: TdClient;
let account: TdAccount;
let lifecycle: LifecycleState;
let shown: LocalNotification[];
const openChat = vi.fn();
const playSound = vi.fn();
const notifications = {
  requestPermission: async () => true,
  show: (notification: LocalNotification): void => void shown.push(notification),
  remove: (id: string): void => {
    shown = shown.filter((notification) => notification.id !== id);
  },
  onTap: (_payload: string) => {},
};
let lock: ChangeNotifier & { decoyMode: boolean; locked: boolean };

beforeEach(async () => {
  const started = await startTestClient();
  library = started.library;
  client = started.client;
  account = client.activeAccount;
  const accounts = openTestAccounts(started.client, {
    ...nothingBlocked,
    matches: (text) => text.includes("casino"),
  });
  vi.spyOn(accounts.active.chatDeepLinks, "openChat").mockImplementation(openChat);
  const myId = { "@type": "optionValueInteger", value: "77" };
  library.push({ "@type": "updateOption", name: "my_id", value: myId });
  for (const id of [1, 2, 9, 20, 77]) library.push(chatOf(id));
  library.answer("getChat", ({ chat_id = 0 }) =>
    chat_id === 404
      ? { "@type": "error", code: 404, message: "Chat not found" }
      : { "@type": "chat", id: chat_id, title: "Ana" },
  );
  library.push(group(3, "chatMemberStatusLeft"));
  library.push(newChat(-3, supergroup(3, true), []));
  library.push(group(4, "chatMemberStatusMember"));
  library.push(newChat(-4, supergroup(4, true), []));
  library.push({ "@type": "updateChatBlockList", chat_id: 20, block_list: { "@type": "blockListMain" } });
  lock = Object.assign(new ChangeNotifier(), { decoyMode: false, locked: false });
  lifecycle = "paused";
  shown = [];
  openChat.mockClear();
  playSound.mockClear();
  notifications.show = (notification) => void shown.push(notification);
  const services = {
    client: started.client,
    notifications,
    playSound,
    lock,
    accountOf: (td: TdAccount) => accounts.of(td),
    showAccount: ({ slot }: TdAccount) => client.setActive(slot),
  };
  await new NotificationController({ ...services, lifecycle: () => lifecycle }).start();
  const read = { chat_id: 20, last_read_inbox_message_id: 5, unread_count: 0 };
  library.push({ "@type": "updateChatReadInbox", ...read });
});

const chatOf = (id: number) =>
  newChat(id, privateWith(id), [], {
    title: "Ana",
    notification_settings: { mute_for: id === 9 ? 60 : 0 },
  });

function newMessage(text: string, more: object) {
  const content = { "@type": "messageText", text: { "@type": "formattedText", text, entities: [] } };
  const sender_id = { "@type": "messageSenderUser", user_id: 1 };
  const usual = {
    id: 5,
    chat_id: 1,
    sender_id,
    date: 1_700_000_000,
    is_outgoing: false,
    media_album_id: "0",
  };
  return { "@type": "updateNewMessage", message: { "@type": "message", ...usual, content, ...more } };
}

const callOf = (reason: string) => ({
  "@type": "messageCall",
  discard_reason: { "@type": `callDiscardReason${reason}` },
  duration: 0,
});

/** From a channel that the user has joined. */
const copiedPost = {
  sender_id: { "@type": "messageSenderChat", chat_id: -4 },
  forward_info: {
    "@type": "messageForwardInfo",
    source: { "@type": "forwardSource", chat_id: -4, message_id: 1 },
  },
};

async function arrive(text: string, message: object = {}): Promise<void> {
  library.push(newMessage(text, message));
  await new Promise((resolve) => setTimeout(resolve));
}

it("tells of a message in one line while nobody looks", async () => {
  await arrive("two\nlines ");
  expect(shown).toMatchObject([{ title: "Ana", body: "two lines" }]);
});

it.each<[string, string, object, LifecycleState]>([
  ["in the window that is used", "hello", {}, "resumed"],
  ["of the user's own", "hello", { is_outgoing: true }, "paused"],
  ["that the user forwards to Saved Messages", "hello", { chat_id: 77 }, "paused"],
  ["that waits for its date", "hello", { scheduling_state: { "@type": "x" } }, "paused"],
  ["in a muted chat", "hello", { chat_id: 9 }, "paused"],
  ["in a channel that one only looks at", "hello", { chat_id: -3 }, "paused"],
  ["in a chat that can't be found", "hello", { chat_id: 404 }, "paused"],
  ["that the user blocks", "a casino", {}, "paused"],
  [
    "by somebody whom the user blocks",
    "hello",
    { sender_id: { "@type": "messageSenderUser", user_id: 20 } },
    "paused",
  ],
  [
    "about what somebody has pinned whom the user blocks",
    "",
    {
      sender_id: { "@type": "messageSenderUser", user_id: 20 },
      content: { "@type": "messagePinMessage", message_id: 3 },
    },
    "paused",
  ],
  ["that was read before it came", "hello", { chat_id: 20 }, "paused"],
  ["about a call that the user took", "", { content: callOf("HungUp") }, "paused"],
  ["that copies a post into the channel's group", "hello", copiedPost, "paused"],
])("says nothing of a message %s", async (_, text, message, state) => {
  lifecycle = state;
  await arrive(text, message);
  expect(shown).toEqual([]);
});

it("opens the chat at the message, unless that is gone or hidden by then", async () => {
  await arrive("hello");
  notifications.onTap(shown[0]!.payload);
  await expect.poll(() => openChat).toHaveBeenCalledWith({ chatId: 1, messageId: 5, title: "Ana" });
  openChat.mockClear();
  notifications.onTap(shown[0]!.payload.replace('"chat_id":1', '"chat_id":404'));
  lock.decoyMode = true;
  notifications.onTap(shown[0]!.payload);
  await new Promise((resolve) => setTimeout(resolve, 5));
  expect(openChat).not.toHaveBeenCalled();
});

it("opens the account that it told of, when another one is in front by then", async () => {
  await arrive("hello");
  client.setActive(client.addSlot());
  notifications.onTap(shown[0]!.payload);
  await expect.poll(() => openChat).toHaveBeenCalledWith({ chatId: 1, messageId: 5, title: "Ana" });
  expect(client.activeAccount).toBe(account);
});

it("has the words that its writer has changed, without another sound", async () => {
  await arrive("Meet at six");
  const change = (text: string) =>
    library.push({
      "@type": "updateMessageContent",
      chat_id: 1,
      message_id: 5,
      new_content: { "@type": "messageText", text: { "@type": "formattedText", text, entities: [] } },
    });
  change("Meet at seven");
  change("Meet at seven");
  const changes = shown.slice(1).map(({ body, isSilent, isChange }) => [body, isSilent, isChange]);
  expect(changes).toEqual([["Meet at seven", true, true]]);
  change("Meet at the casino");
  expect(shown).toEqual([]);
});

it("has one notification for each chat, until that is read", async () => {
  const replaced = notifications.show;
  notifications.show = (notification) => {
    notifications.remove(notification.id);
    replaced(notification);
  };
  await arrive("one", { id: 5 });
  await arrive("two", { id: 6 });
  await arrive("three", { chat_id: 2 });
  expect(shown.map(({ body }) => body)).toEqual(["two", "three"]);
  const read = (last_read_inbox_message_id: number) =>
    library.push({ "@type": "updateChatReadInbox", chat_id: 1, last_read_inbox_message_id, unread_count: 0 });
  read(5);
  expect(shown).toHaveLength(2);
  read(6);
  expect(shown.map(({ body }) => body)).toEqual(["three"]);
});

it("after a break tells of the newest chats that weren't read elsewhere, and rings once", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  onTestFinished(() => void vi.useRealTimers());
  const connection = (state: string) =>
    library.push({ "@type": "updateConnectionState", state: { "@type": `connectionState${state}` } });
  const chats = [10, 11, 12, 13, 14, 15, 16, 17];
  for (const id of [...chats, 18]) library.push(chatOf(id));
  const missed = (chat_id: number, id: number) =>
    library.push(newMessage(`${chat_id}/${id}`, { chat_id, id, date: chat_id }));
  const read = (chat_id: number, last_read_inbox_message_id: number) =>
    library.push({ "@type": "updateChatReadInbox", chat_id, last_read_inbox_message_id, unread_count: 0 });
  connection("Connecting");
  connection("Updating");
  for (const id of chats) for (const message of [1, 2]) missed(id, message);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(shown).toEqual([]);
  for (const id of [13, 17]) read(id, 2);
  read(16, 1);
  connection("Ready");
  await vi.advanceTimersByTimeAsync(1000);
  // Channels come later, one by one.
  missed(18, 1);
  read(18, 1);
  await vi.advanceTimersByTimeAsync(2000);
  expect(shown.map(({ body, isSilent }) => [body, isSilent])).toEqual([
    ["11/2", false],
    ["12/2", true],
    ["14/2", true],
    ["15/2", true],
    ["16/2", true],
  ]);
  missed(17, 3);
  await vi.advanceTimersByTimeAsync(2000);
  expect(shown).toHaveLength(5);
  library.push(newMessage("now", { date: Date.now() / 1000 + 60 }));
  await vi.advanceTimersByTimeAsync(0);
  expect(shown.at(-1)).toMatchObject({ body: "now", isSilent: false });
});

it("tells of an album once", async () => {
  for (const id of [5, 6, 7]) await arrive(`${id}`, { id, media_album_id: "77" });
  await arrive("other", { id: 8, media_album_id: "78" });
  expect(shown.map(({ body }) => body)).toEqual(["5", "other"]);
});

it("takes back what its sender deletes, and everything of an account that ends", async () => {
  await arrive("one");
  await arrive("two", { chat_id: 2 });
  const deletion = { "@type": "updateDeleteMessages", chat_id: 1, message_ids: [5] };
  library.push({ ...deletion, from_cache: true });
  expect(shown).toHaveLength(2);
  library.push({ ...deletion, from_cache: false });
  expect(shown.map(({ body }) => body)).toEqual(["two"]);
  account.dispose();
  expect(shown).toEqual([]);
});

it("tells again of what was written before, when the newest message is taken back", async () => {
  await arrive("Call me, it's urgent", { id: 5 });
  await arrive("casino", { id: 6 });
  await arrive("oops", { id: 7 });
  const deletion = { "@type": "updateDeleteMessages", chat_id: 1, from_cache: false };
  library.push({ ...deletion, message_ids: [7] });
  expect(shown.at(-1)).toMatchObject({ body: "Call me, it's urgent", isSilent: true, isChange: true });
});

it("rings for a message that is followed at once by one that the user blocks", async () => {
  library.push(newMessage("Call me, it's urgent", { id: 5 }));
  library.push(newMessage("casino", { id: 6 }));
  await expect.poll(() => shown).toMatchObject([{ body: "Call me, it's urgent", isSilent: false }]);
});

it("hides what stands on the desktop once the program is locked", async () => {
  await arrive("hello");
  lock.locked = true;
  lock.notifyListeners();
  expect(shown.at(-1)).toMatchObject({ title: "Zelk", body: "New message", isSilent: true, isChange: true });
});

describe("as TDLib itself would tell of it", () => {
  const waiting = (have_delayed_notifications: boolean) =>
    library.push({ "@type": "updateHavePendingNotifications", have_delayed_notifications });
  const notice = (text: string, more: object, is_silent = false) => {
    const { message } = newMessage(text, more);
    const type = { "@type": "notificationTypeNewMessage", message };
    const added_notifications = [{ "@type": "notification", is_silent, type }];
    library.push({ "@type": "updateNotificationGroup", chat_id: message.chat_id, added_notifications });
    return new Promise((resolve) => setTimeout(resolve));
  };
  beforeEach(() => {
    const value = { "@type": "optionValueInteger", value: "25" };
    library.push({ "@type": "updateOption", name: "notification_group_count_max", value });
  });

  it("waits while its user is at the phone, and says nothing of what they read there", async () => {
    await arrive("one", { id: 5 });
    await arrive("two", { id: 5, chat_id: 2 });
    waiting(true);
    await arrive("three", { id: 6, chat_id: 2 });
    expect(shown).toEqual([]);
    const read = { chat_id: 1, last_read_inbox_message_id: 5, unread_count: 0 };
    library.push({ "@type": "updateChatReadInbox", ...read });
    await notice("three", { id: 6, chat_id: 2 });
    waiting(false);
    expect(shown.map(({ body }) => body)).toEqual(["three"]);
  });

  it("is quiet for what was sent without a sound, and rings for a reminder once", async () => {
    await arrive("psst");
    await notice("psst", {}, true);
    expect(shown).toMatchObject([{ body: "psst", isSilent: true }]);
    const reminder = { chat_id: 77, is_outgoing: true };
    await arrive("Dentist", reminder);
    for (const _ of [1, 2]) await notice("Dentist", reminder);
    expect(shown.slice(1)).toMatchObject([{ body: "Dentist", isSilent: false }]);
  });
});

it("names nobody while the program is locked, and leaves nothing for the decoy", async () => {
  lock.locked = true;
  await arrive("hello");
  expect(shown).toMatchObject([{ title: "Zelk", body: "New message" }]);
  lock.decoyMode = true;
  lock.notifyListeners();
  expect(shown).toEqual([]);
});

it("gives up once the user turned notifications off", async () => {
  const show = vi.fn(() => {
    throw new NotificationsRefusedError();
  });
  notifications.show = show;
  await arrive("one");
  await arrive("two");
  expect(show).toHaveBeenCalledTimes(1);
});

it.each([
  ["all chats of its kind", {}, "7300112233445570001"],
  ["the chat itself", { use_default_sound: false, use_default_show_preview: false, show_preview: true }, "0"],
])("hides the text and plays the sound as %s wants it", async (_, own, soundId) => {
  const scope = { "@type": "notificationSettingsScopePrivateChats" };
  const settings = { mute_for: 0, show_preview: false, sound_id: "7300112233445570001" };
  library.push({ "@type": "updateScopeNotificationSettings", scope, notification_settings: settings });
  const defaults = { use_default_mute_for: true, use_default_sound: true, use_default_show_preview: true };
  const notification_settings = { ...defaults, sound_id: "0", ...own };
  library.push({ "@type": "updateChatNotificationSettings", chat_id: 1, notification_settings });
  await arrive("hello");
  const isOwn = soundId === "0";
  expect(shown).toMatchObject([{ title: "Ana", body: isOwn ? "hello" : "New message", isSilent: true }]);
  expect(playSound.mock.calls.map(([, id]) => id)).toEqual(isOwn ? [] : [soundId]);
});

it("follows the setting of a forum's topic, and opens that topic", async () => {
  const settings = (mute_for: number) => ({ use_default_mute_for: false, mute_for });
  library.answer("getForumTopic", ({ forum_topic_id }) => ({
    "@type": "forumTopic",
    info: { forum_topic_id, name: "Bees", icon: { color: 0, custom_emoji_id: "0" } },
    notification_settings: settings(forum_topic_id === 8 ? 60 : 0),
  }));
  const inTopic = (forum_topic_id: number) => ({
    topic_id: { "@type": "messageTopicForum", forum_topic_id },
  });
  await arrive("quiet", inTopic(8));
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(shown).toEqual([]);
  await arrive("Swarm!", inTopic(7));
  await expect.poll(() => shown).toMatchObject([{ title: "Ana · Bees", body: "Swarm!" }]);
  notifications.onTap(shown[0]!.payload);
  await expect
    .poll(() => openChat)
    .toHaveBeenCalledWith({ chatId: 1, topicId: 7, messageId: 5, title: "Ana" });
  // TDLib doesn't say when a topic's mute ends.
  vi.useFakeTimers({ toFake: ["Date"], now: Date.now() + 61_000 });
  onTestFinished(() => void vi.useRealTimers());
  await arrive("Loud", inTopic(8));
  await expect.poll(() => shown.at(-1)?.body).toBe("Loud");
});
