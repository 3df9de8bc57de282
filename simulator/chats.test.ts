/*
 * Checks what the simulator tells about chats: their order in the lists, unread counts, muting,
 * moves between lists and newly created chats. Each test signs in to a new world, loads the lists
 * it needs and then compares the updates that the client collected with answers to direct
 * questions. Where the order of updates matters, a test remembers how many there were before its
 * action and looks only at those that follow. The hook closes the client and fails the test if it
 * noted any faults.
 */
import { afterEach, expect, test } from "vitest";
import type * as td from "../protocol/generated/td.ts";
import type { StormOptions } from "./SimulatorOptions.ts";
import { SimulatorClient } from "./testing/SimulatorClient.ts";
import { idOf } from "./world/people.ts";

let client: SimulatorClient;
afterEach(() => {
  client.close();
  expect(client.faults).toEqual([]);
});

/**
 * Asks for seven chats at a time until a request is refused, and returns the message of that
 * refusal. "Not Found" is the regular end, so a caller that cares must compare it.
 */
async function loadAll(chat_list?: td.ChatList): Promise<string> {
  for (;;) {
    try {
      await client.ask("loadChats", { chat_list, limit: 7 });
    } catch (error) {
      return (error as Error).message;
    }
  }
}

/** The main list as a program would keep it from updates alone. */
function mainListFromUpdates(): number[] {
  // Orders come as strings of 64-bit numbers, which a plain number can't hold exactly; two close
  // ones could become equal and swap places.
  const orders = new Map<number, bigint>();
  const isMain = ({ list }: td.chatPosition) => list["@type"] === "chatListMain";
  for (const update of client.updates) {
    // These updates carry all positions of the chat, so a missing main list means that the chat
    // has left it. updateChatPosition speaks of one list only and says the same with order "0".
    if (update["@type"] === "updateChatLastMessage" || update["@type"] === "updateChatDraftMessage") {
      const position = update.positions.find(isMain);
      if (position) orders.set(update.chat_id, BigInt(position.order));
      else orders.delete(update.chat_id);
    } else if (update["@type"] === "updateChatPosition" && isMain(update.position)) {
      if (update.position.order === "0") orders.delete(update.chat_id);
      else orders.set(update.chat_id, BigInt(update.position.order));
    }
  }
  // The highest order comes first, as in the answer to getChats.
  return [...orders].sort((a, b) => (a[1] < b[1] ? 1 : -1)).map(([id]) => id);
}

test("updates alone tell the chat list, also after chats moved", async () => {
  client = await SimulatorClient.signedIn();
  expect(await loadAll()).toBe("Not Found");
  const { chat_ids } = await client.ask("getChats", { limit: 1000 });
  expect(mainListFromUpdates()).toEqual(chat_ids);

  // Three chats are changed in three ways: one leaves the list, one is pinned, and one rises
  // through a new message.
  const [, , third = 0, fourth = 0, fifth = 0] = chat_ids;
  await client.ask("addChatToList", { chat_id: third, chat_list: { "@type": "chatListArchive" } });
  await client.ask("toggleChatIsPinned", { chat_id: fourth, is_pinned: true });
  await client.ask("addLocalMessage", {
    chat_id: fifth,
    sender_id: { "@type": "messageSenderUser", user_id: (await client.ask("getMe", {})).id },
    input_message_content: { "@type": "inputMessageText", text: { "@type": "formattedText", text: "Up!" } },
  });
  const after = await client.ask("getChats", { limit: 1000 });
  expect(after.chat_ids).not.toContain(third);
  // The pin outweighs the newer message that the fifth chat got afterwards.
  expect(after.chat_ids[0]).toBe(fourth);
  expect(mainListFromUpdates()).toEqual(after.chat_ids);
  // A chat may move as often as it likes, but it is announced just once.
  const announced = client.all("updateNewChat").map(({ chat }) => chat.id);
  expect(new Set(announced).size).toBe(announced.length);
});

// In the expected orders M stands for a new message and C for the changed unread count. "CMCMCM"
// is thus a count ahead of each of three messages, "MMMC" a single count after all of them.
test.each([
  ["before each message", { perSecond: 1e6 }, false, "CMCMCM"],
  ["a moment after them in an open chat", { perSecond: 1e6 }, true, "MMMC"],
  ["once for all that a break held back", {}, false, "MMMC"],
  ["once for all portions of it", { portions: { size: 2, pause: 20 } }, false, "MMMC"],
])("tells %s how much is unread", async (_, pace, isOpen, order) => {
  // The chat to write to is known only after loading, so its id is put into this same object
  // later. The test relies on the simulator reading the options when the storm starts, not when it
  // signs in.
  const storm = { updates: 3, kinds: ["updateNewMessage"], chatIds: [0], ...pace } satisfies StormOptions;
  client = await SimulatorClient.signedIn({ storm });
  await loadAll();
  const chat = client.all("updateNewChat").find((update) => update.chat.unread_count > 0)!.chat;
  storm.chatIds = [chat.id];
  if (isOpen) await client.ask("openChat", { chat_id: chat.id });
  // Taken after loading and opening, whose own updates would otherwise show up in the order.
  const before = client.updates.length;
  await client.ask("testGetDifference", {});
  // Other kinds of updates map to undefined, which join turns into nothing, so they leave no trace
  // in the string.
  const news = () =>
    client.updates
      .slice(before)
      .map((update) => ({ updateChatReadInbox: "C", updateNewMessage: "M" })[update["@type"] as string])
      .join("");
  await expect.poll(news).toBe(order);
  // Opening the chat reads nothing by itself: without viewMessages all three messages stay unread,
  // in the open chat too.
  expect(client.all("updateChatReadInbox").at(-1)).toMatchObject({ unread_count: chat.unread_count + 3 });
});

/** What TDLib was seen to tell of a chat that is unread, in its order. */
const told = (from: number, chat_id: number) =>
  client.updates.slice(from).flatMap((update) => {
    // The list stands in the update itself or in its position; for updates with neither this is
    // undefined or false.
    const list = "chat_list" in update ? update.chat_list : "position" in update && update.position.list;
    // An update without a chat id counts if it names a list, which lets the unread totals through.
    // Those of folders are dropped on the next line.
    const isOther = "chat_id" in update ? update.chat_id !== chat_id : !list;
    if (isOther || (list && list["@type"] === "chatListFolder")) return [];
    // An updateChatPosition in the main list, for example, becomes "ChatPosition Main".
    return `${update["@type"].replace("update", "")}${list ? list["@type"].replace("chatList", " ") : ""}`;
  });

test("a chat that is archived is in both lists for a moment", async () => {
  client = await SimulatorClient.signedIn();
  await loadAll();
  await loadAll({ "@type": "chatListArchive" });
  const { chat_ids } = await client.ask("getChats", { limit: 1 });
  const [chat_id = 0] = chat_ids;
  const before = client.updates.length;
  await client.ask("addChatToList", { chat_id, chat_list: { "@type": "chatListArchive" } });
  // Both lists go through the same four steps: the totals first, then joining or leaving, then the
  // place.
  const step = (list: string, change: string) => [
    `UnreadMessageCount ${list}`,
    `UnreadChatCount ${list}`,
    `${change} ${list}`,
    `ChatPosition ${list}`,
  ];
  // Joining the archive is complete before leaving the main list begins. A program that handles
  // one update at a time therefore sees the chat in both.
  expect(told(before, chat_id)).toEqual([
    ...step("Archive", "ChatAddedToList"),
    ...step("Main", "ChatRemovedFromList"),
  ]);
});

test("a chat without messages gets its place with the first one", async () => {
  client = await SimulatorClient.signedIn({
    contacts: 60,
    storm: { updates: 1, kinds: ["updateNewMessage"] },
  });
  await loadAll();
  const { chat_ids } = await client.ask("getChats", { limit: 100 });
  const { user_ids } = await client.ask("getContacts", {});
  // With 60 contacts there must be one whose chat isn't in the main list; the exclamation mark
  // depends on it.
  const user_id = user_ids.find((id) => !chat_ids.includes(id))!;
  const { id: chat_id } = await client.ask("createPrivateChat", { user_id, force: true });
  const before = client.updates.length;
  await client.ask("sendMessage", {
    chat_id,
    input_message_content: { "@type": "inputMessageText", text: { "@type": "formattedText", text: "Hi" } },
  });
  // There is one more chat to count but nothing more to read, so no message total comes. The place
  // travels inside updateChatLastMessage, hence no separate ChatPosition.
  expect(told(before, chat_id)).toEqual(["UnreadChatCount Main", "ChatAddedToList Main", "ChatLastMessage"]);
  expect(client.all("updateChatLastMessage").at(-1)?.positions).toHaveLength(1);
});

test("muting all groups silences those without a setting of their own", async () => {
  client = await SimulatorClient.signedIn();
  await loadAll();
  // The latest total of the main list. It exists only once chats are loaded, so this must not be
  // called earlier.
  const unmuted = () =>
    client.all("updateUnreadMessageCount").findLast(({ chat_list }) => chat_list["@type"] === "chatListMain")!
      .unread_unmuted_count;
  const before = unmuted();
  const chats = client.all("updateNewChat").map(({ chat }) => chat);
  // Channels are supergroups too but fall under another scope, and a chat with a mute setting of
  // its own ignores the scope.
  const following = chats.filter(
    ({ type, notification_settings }) =>
      (type["@type"] === "chatTypeBasicGroup" ||
        (type["@type"] === "chatTypeSupergroup" && !type.is_channel)) &&
      notification_settings.use_default_mute_for,
  );
  const silenced = following.reduce((total, chat) => total + chat.unread_count, 0);
  // With nothing unread in these groups the last check would hold even if muting had no effect.
  expect(silenced).toBeGreaterThan(0);
  const scope = { "@type": "notificationSettingsScopeGroupChats" } as const;
  const old = await client.ask("getScopeNotificationSettings", { scope });
  // The old settings are sent along because the request replaces them all; only the muting is
  // meant to change.
  await client.ask("setScopeNotificationSettings", {
    scope,
    notification_settings: { ...old, mute_for: 60 },
  });
  expect(unmuted()).toBe(before - silenced);
});

test("unread counts follow what was read and muted", async () => {
  client = await SimulatorClient.signedIn();
  await loadAll();
  const last = () =>
    client
      .all("updateUnreadMessageCount")
      .filter((update) => update.chat_list["@type"] === "chatListMain")
      .at(-1);
  const before = last();
  const { chat_ids } = await client.ask("getChats", { limit: 1000 });
  const chats = await Promise.all(chat_ids.map((chat_id) => client.ask("getChat", { chat_id })));
  const sum = chats.reduce((total, chat) => total + chat.unread_count, 0);
  expect(before?.unread_count).toBe(sum);

  // The chat must be unmuted, so that reading it lowers both totals by the same number.
  const chat = chats.find(
    ({ unread_count, notification_settings }) => unread_count > 1 && notification_settings.mute_for === 0,
  );
  if (!chat?.last_message) throw new Error("No unread chat");
  await client.ask("openChat", { chat_id: chat.id });
  // Viewing the last message reads everything before it as well, so one id clears the whole count
  // of the chat.
  await client.ask("viewMessages", { chat_id: chat.id, message_ids: [chat.last_message.id] });
  expect(last()?.unread_count).toBe(sum - chat.unread_count);
  expect(last()?.unread_unmuted_count).toBe((before?.unread_unmuted_count ?? 0) - chat.unread_count);
});

test("everything that the demo shows is what TDLib declares", async () => {
  client = await SimulatorClient.signedIn();
  await loadAll();
  await loadAll({ "@type": "chatListArchive" });
  const contents = new Set<string>();
  for (const { chat } of client.all("updateNewChat")) {
    // Zero starts at the newest message. Each page goes on from the oldest id of the one before,
    // and after an empty page the 1 leaves nothing older to find.
    let from_message_id = 0;
    for (let page = 0; page < 3; page++) {
      const messages = await client.history({ chat_id: chat.id, from_message_id, limit: 100 });
      for (const { content } of messages) contents.add(content["@type"]);
      from_message_id = messages.at(-1)?.id ?? 1;
    }
    if (chat.type["@type"] === "chatTypeSupergroup") {
      // The answer isn't looked at here. Asking is enough, since the hook checks the faults that
      // the client noted.
      await client.ask("getSupergroupFullInfo", { supergroup_id: chat.type.supergroup_id });
    } else if (chat.type["@type"] === "chatTypePrivate") {
      await client.ask("getUserFullInfo", { user_id: chat.type.user_id });
    }
  }
  // Keeps the test from passing on a world that shows hardly anything.
  expect(contents.size).toBeGreaterThan(25);
});

test("a new world gives its new chats other ids than the one before", async () => {
  const ids: number[] = [];
  for (let run = 0; run < 2; run += 1) {
    client = await SimulatorClient.signedIn();
    const { chat_id } = await client.ask("createNewBasicGroupChat", { user_ids: [], title: "Boat" });
    const channel = await client.ask("createNewSupergroupChat", { title: "Boat", is_channel: true });
    const secret = await client.ask("createNewSecretChat", { user_id: idOf("ana") });
    ids.push(chat_id, channel.id, secret.id);
    // The second client is left for the hook, which closes only the one that the variable holds
    // last.
    if (run === 0) client.close();
  }
  // Two runs with three chats each: the six ids must differ within a world and between the two.
  expect(new Set(ids).size).toBe(6);
});

test.each([true, false])("news about a chat itself is a post in channels only: %s", async (is_channel) => {
  client = await SimulatorClient.signedIn();
  const { id: chat_id } = await client.ask("createNewSupergroupChat", { title: "Boat", is_channel });
  // In a chat just created the newest message is the one about its creation.
  const { messages } = await client.ask("getChatHistory", { chat_id, limit: 1 });
  expect(messages[0]).toMatchObject({
    content: { "@type": "messageSupergroupChatCreate" },
    is_channel_post: is_channel,
  });
});
