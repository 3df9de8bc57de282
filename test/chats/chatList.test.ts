import { afterEach, beforeEach, expect, it } from "vitest";
import { SimulatedBindings } from "../../simulator/testing/SimulatedBindings.ts";
import type { OpenAccounts } from "../../src/app/accounts/OpenAccounts.ts";
import { openTestAccounts } from "../../src/app/testing/openTestAccounts.ts";
import { ChatListViewModel } from "../../src/chats/model/ChatListViewModel.ts";
import { createTestPlatform } from "../../src/platform/testing/createTestPlatform.ts";
import { TdClient } from "../../src/tdlib/TdClient.ts";
import { TdJson } from "../../src/tdlib/TdJson.ts";

let library: SimulatedBindings;
let client: TdClient;
let accounts: OpenAccounts;
const models: ChatListViewModel[] = [];

function open(): ChatListViewModel {
  const model = new ChatListViewModel(accounts.active, { suppressReadReceipts: false });
  models.push(model);
  model.onAppear();
  return model;
}

beforeEach(async () => {
  library = new SimulatedBindings({ chats: 150, storm: { updates: 20, kinds: ["updateNewMessage"] } });
  client = new TdClient(library, createTestPlatform());
  accounts = openTestAccounts(client);
  await client.start();
  await expect.poll(() => client.connectionState()).toBe("connectionStateReady");
  library.sent.length = 0;
});

afterEach(() => {
  for (const model of models.splice(0)) model.dispose();
  library.dispose();
});

it("has the first rows complete without asking for each, in TDLib's order", async () => {
  const list = open();
  await expect.poll(() => list.chats.length).toBeGreaterThanOrEqual(36);
  // On a busy machine the rest of the list is being loaded by now.
  expect([...new Set(library.sent.map((request) => request["@type"]))]).toEqual(["loadChats"]);

  const reply = await client.query({
    "@type": "getChats",
    chat_list: { "@type": "chatListMain" },
    limit: 36,
  });
  expect(list.chats.slice(0, 36).map((chat) => chat.chatId)).toEqual(TdJson.integerArray(reply, "chat_ids"));
  const groups = list.chats.filter((chat) => chat.kind === "group");
  expect(groups.filter((chat) => !chat.lastSenderName).map((chat) => chat.title)).toEqual([]);
});

it("gives a later list all chats at once, and loads on to the last one", async () => {
  await open().store.loadAll("main", () => true);
  const second = open();
  const reply = await client.query({
    "@type": "getChats",
    chat_list: { "@type": "chatListMain" },
    limit: 500,
  });
  expect(second.chats.map((chat) => chat.chatId)).toEqual(TdJson.integerArray(reply, "chat_ids"));
  expect(second.chats.filter((chat) => chat.isSavedMessages)).toHaveLength(1);
  expect(second.chats.some((chat) => chat.kind === "bot")).toBe(true);
});

it("counts new messages in the rows of their chats", async () => {
  const { store } = open();
  await store.loadAll("main", () => true);
  const counts = () => store.list("main").map(({ chatId, unreadCount }) => [chatId, unreadCount] as const);
  const before = new Map(counts());
  await client.query({ "@type": "testGetDifference" });
  const changed = () => counts().filter(([chatId, count]) => count !== before.get(chatId));
  await expect.poll(() => changed().length).toBeGreaterThan(5);
  for (const [chat_id, count] of changed())
    expect(await client.query({ "@type": "getChat", chat_id })).toMatchObject({ unread_count: count });
});

it("reads also the chats that aren't loaded", async () => {
  const list = open();
  await expect.poll(() => client.unreadCountsForActiveSlot().messageCount).toBeGreaterThan(0);
  list.markAllRead();
  await expect.poll(() => client.unreadCountsForActiveSlot().messageCount).toBe(0);
});

it("learns quietly of every chat, so that folders count all of theirs", async () => {
  const { store } = open();
  store.loadRest();
  const counts = () => store.filters.map((option) => option.unreadMessageCount);
  await expect.poll(counts).not.toContain(0);
  expect(store.list("main").length).toBeGreaterThan(100);
  const ofGroups = store.filters.find(({ title }) => title === "Groups")!;
  const unread = store
    .list("main")
    .filter((chat) => chat.kind === "group" && !chat.isMuted)
    .reduce((total, chat) => total + chat.unreadCount, 0);
  expect(ofGroups.unreadMessageCount).toBe(unread);
});

it("stops learning of chats when the account is closed", async () => {
  const { store } = open();
  await store.load("main", 10);
  store.loadRest();
  store.dispose();
  const known = library.sent.length;
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(library.sent.length).toBe(known);
});
