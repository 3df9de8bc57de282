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
  const model = new ChatListViewModel(accounts.active.chats, { suppressReadReceipts: false });
  models.push(model);
  model.onAppear();
  return model;
}

beforeEach(async () => {
  library = new SimulatedBindings({ chats: 150 });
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

it("has the first rows complete after one request, in TDLib's order", async () => {
  const list = open();
  await expect.poll(() => list.chats.length).toBeGreaterThanOrEqual(36);
  expect(library.sent.map((request) => request["@type"])).toEqual(["loadChats"]);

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
