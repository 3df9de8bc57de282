import { afterEach, expect, test } from "vitest";
import { BlockedPeople } from "../../src/people/BlockedPeople.ts";
import { BlockedUsers } from "../../src/settings/blocked/BlockedUsers.ts";
import { startTestClient } from "../../src/tdlib/testing/startTestClient.ts";
import { SimulatedAccount } from "../chat/SimulatedAccount.ts";

let simulated: SimulatedAccount;
afterEach(() => simulated.close());

test("nobody is left out when somebody is unblocked while the next page is on its way", async () => {
  simulated = await SimulatedAccount.start({ latency: 5 });
  const { people } = simulated.account;
  const blocked = new BlockedUsers(simulated.account);
  await blocked.loadMore();
  expect(blocked.items).toHaveLength(100);
  const [first, second] = blocked.items;
  const unblocked = blocked.unblock(first!);
  const loaded = blocked.loadMore();
  await Promise.all([unblocked, loaded]);
  expect([blocked.state, new Set(blocked.items).size]).toEqual(["complete", 129]);
  expect(blocked.items.every((id) => people.person(id))).toBe(true);

  simulated.refuse("setMessageSenderBlockList", "no");
  await blocked.unblock(second!);
  await expect.poll(() => blocked.items[0]).toBe(second);
});

test("whom another device blocks comes first, and goes when it is unblocked there", async () => {
  simulated = await SimulatedAccount.start();
  const blocked = new BlockedUsers(simulated.account);
  await blocked.loadMore();
  const userId = simulated.chatId("Ana Ferreira");
  const tell = (list?: string) =>
    simulated.tell({
      "@type": "updateChatBlockList",
      chat_id: userId,
      block_list: list && { "@type": list },
    });
  tell("blockListMain");
  expect([blocked.items[0], blocked.items.length]).toEqual([userId, 101]);
  tell();
  expect(blocked.items).not.toContain(userId);
  await blocked.loadMore();
  expect([blocked.state, blocked.items.length]).toEqual(["complete", 130]);
});

test("nobody is left out when a channel is unblocked before the next page", async () => {
  const { client, library } = await startTestClient();
  const senders = Array.from({ length: 150 }, (_, index) => ({
    "@type": "messageSenderUser",
    user_id: index,
  }));
  const channel = { "@type": "messageSenderChat", chat_id: -5 };
  let all: readonly object[] = [channel, ...senders];
  library.answer("getBlockedMessageSenders", ({ offset }) => ({
    "@type": "messageSenders",
    total_count: all.length,
    senders: all.slice(Number(offset), Number(offset) + 100),
  }));
  const td = client.activeAccount;
  const blocked = new BlockedUsers({ td, blocked: new BlockedPeople(td) });
  await blocked.loadMore();
  all = senders;
  library.push({ "@type": "updateChatBlockList", chat_id: -5 });
  await blocked.loadMore();
  await expect.poll(() => new Set(blocked.items).size).toBe(150);
});
