import { expect, test } from "vitest";
import type { StormOptions } from "../../simulator/SimulatorOptions.ts";
import { delay } from "../../src/base/timing.ts";
import { quiet, SimulatedAccount } from "./SimulatedAccount.ts";

test("what was read without a receipt stays read, whatever Telegram counts", async () => {
  const storm = { updates: 1, kinds: ["updateNewMessage"], chatIds: [0] } satisfies StormOptions;
  const account = await SimulatedAccount.start({ history: 100, storm });
  const chat = "Community Garden";
  const ghostMode = { suppressReadReceipts: true };
  const services = { ghostMode };
  const read = async () => {
    const model = await account.open(chat, { services });
    const { unreadCount } = model;
    await model.markLoadedMessagesRead();
    await quiet();
    model.onDisappear();
    return unreadCount;
  };
  const arriveIn = async (title: string) => {
    storm.chatIds = [account.chatId(title)];
    await account.client.query({ "@type": "testGetDifference" });
    await quiet();
  };
  const counts = () => account.client.unreadCountsForActiveSlot();
  const row = () => account.account.chats.find(account.chatId(chat))?.unreadCount;

  const before = counts();
  const unread = await read();
  const after = { chatCount: before.chatCount - 1, messageCount: before.messageCount - unread };
  expect(counts()).toEqual(after);
  expect(await read()).toBe(0);
  expect(counts()).toEqual(after);

  await arriveIn("Ana Ferreira");
  expect(counts()).toEqual({ ...after, messageCount: after.messageCount + 1 });
  await arriveIn(chat);
  expect(row()).toBe(1);
  expect(counts()).toEqual({ chatCount: before.chatCount, messageCount: after.messageCount + 2 });
  expect(await read()).toBe(1);
  expect(account.sent("viewMessages")).toEqual([]);

  ghostMode.suppressReadReceipts = false;
  await read();
  expect([row(), counts()]).toEqual([0, { ...after, messageCount: after.messageCount + 1 }]);
  account.close();
});

test("a forum that was read without a receipt goes on where its reader stopped", async () => {
  const account = await SimulatedAccount.start();
  const services = { ghostMode: { suppressReadReceipts: true } };
  const open = () => account.open("Community Garden", { services });
  const model = await open();
  expect(account.sent("getForumTopics")).toHaveLength(1);
  const unread = model.messages.filter(({ id }) => id > model.lastReadInboxMessageId);
  model.see(unread.slice(0, 2).map(({ id }) => id));
  const { lastReadInboxMessageId: readTo } = model;
  expect(readTo).toBe(unread[1]!.id);
  await expect.poll(() => account.kept.some((entry) => entry.startsWith("read."))).toBe(true);
  await quiet();
  model.onDisappear();
  expect((await open()).lastReadInboxMessageId).toBe(readTo);
  account.close();
});

test.each(["one topic", "the whole forum"])(
  "whoever looks back in %s after ghost mode tells nothing of it before they return",
  async (what) => {
    const account = await SimulatedAccount.start();
    const chatId = account.chatId("Community Garden");
    const topics = account.account.topics.of(chatId);
    await topics.load();
    const topicId =
      what === "one topic" ? topics.all.find(({ unreadCount }) => unreadCount > 2)!.id : undefined;
    const ghostMode = { suppressReadReceipts: true };
    const open = () => account.open("Community Garden", { services: { ghostMode }, topicId });
    const told = () => account.sent("viewMessages").flatMap(({ message_ids }) => message_ids);
    const model = await open();
    const ids = model.messages.map(({ id }) => id);
    const unread = ids.filter((id) => id > model.lastReadInboxMessageId);
    const older = ids.slice(0, 2);
    model.see(unread);
    await delay(300);
    model.see(unread);
    ghostMode.suppressReadReceipts = false;
    model.see(older);
    await delay(600);
    expect(told()).toEqual([]);
    model.onDisappear();
    await open();
    await expect.poll(told).toContain(unread.at(-1));
    account.close();
  },
);

test("what was read in a topic that Telegram is slow to tell of stays secret when it is looked at again", async () => {
  const account = await SimulatedAccount.start();
  account.answers.getForumTopic = account.answers.getForumTopics = { takes: 3000 };
  const ghostMode = { suppressReadReceipts: true };
  const model = await account.open("Community Garden", { services: { ghostMode }, topicId: 2 });
  const ids = model.messages.map(({ id }) => id);
  model.see(ids);
  await delay(300);
  ghostMode.suppressReadReceipts = false;
  model.see(ids.slice(-6));
  await delay(600);
  expect(account.sent("viewMessages")).toEqual([]);
  account.close();
});
