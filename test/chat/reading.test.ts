import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { StormOptions } from "../../simulator/SimulatorOptions.ts";
import { delay } from "../../src/base/timing.ts";
import type { ChatViewModel } from "../../src/chat/model/ChatViewModel.ts";
import { UnreadLine } from "../../src/chat/screen/state/UnreadLine.ts";
import { quiet, SimulatedAccount, settled } from "./SimulatedAccount.ts";

let account: SimulatedAccount;

beforeEach(async () => {
  account = await SimulatedAccount.start();
});

afterEach(() => account.close());

const incoming = (model: ChatViewModel) =>
  model.messages.filter(({ id, isOutgoing }) => !isOutgoing && id > model.lastReadInboxMessageId);

const ghost = { ghostMode: { suppressReadReceipts: true } };

test.each([
  ["a chat", {}],
  ["a chat in secret", { services: ghost }],
  ["a topic", { topicId: 2 }],
])("%s is read as far as everything was seen, in whatever order", async (_, options) => {
  const title = "Community Garden";
  const topics = account.account.topics.of(account.chatId(title));
  if ("topicId" in options) await topics.load();
  const model = await account.open(title, options);
  const counts: number[] = [];
  model.addListener(() => {
    if (counts.at(-1) !== model.unreadCount) counts.push(model.unreadCount);
  });
  const told = () =>
    "topicId" in options
      ? topics.find(2)?.unreadCount
      : account.account.chats.find(model.chatId)?.unreadCount;
  const unread = incoming(model).map(({ id }) => id);
  const { length } = unread;
  expect(length).toBeGreaterThan(2);

  model.see(unread.slice(-1));
  await quiet();
  expect([model.unreadCount, told()]).toEqual([length, length]);
  model.see(unread.slice(0, 1));
  await vi.waitFor(() => expect([model.unreadCount, told()]).toEqual([length - 1, length - 1]));
  model.see(unread.slice(1, -1));
  await vi.waitFor(() => expect([model.unreadCount, told()]).toEqual([0, 0]));
  model.onDisappear();
  await quiet();
  // Nothing that was read ever counts again.
  expect(counts).toEqual([...counts].sort((a, b) => b - a));
  const viewed = account.sent("viewMessages").flatMap(({ message_ids }) => message_ids);
  expect(viewed).toEqual("services" in options ? [] : expect.arrayContaining(unread));
});

test.each([
  ["one by one", { perSecond: 1e6 }],
  ["after a break", {}],
])("messages that come %s are unread from the first one on", async (_, pace) => {
  const storm = { updates: 3, kinds: ["updateNewMessage"], chatIds: [0], ...pace } satisfies StormOptions;
  const stormy = await SimulatedAccount.start({ storm });
  storm.chatIds = [stormy.chatId("Ana Ferreira")];
  const model = await stormy.open("Ana Ferreira");
  await model.markLoadedMessagesRead();
  const line = new UnreadLine(model);
  const last = model.messages.at(-1)!.id;
  const arrive = () => stormy.client.query({ "@type": "testGetDifference" });
  await arrive();
  await settled(model, () => model.unreadCount === 3);
  line.follow();
  const arrived = incoming(model).map(({ id }) => id);
  expect([arrived.length, line.messageId]).toEqual([3, model.messages.find(({ id }) => id > last)?.id]);

  model.see(arrived.slice(0, 2));
  await arrive();
  await settled(model, () => model.unreadCount === 4);
  expect(incoming(model)).toHaveLength(4);
  stormy.close();
});

test("nothing is read while unread messages may lie before what is loaded", async () => {
  const model = await account.open("Canal Street 14", { openAtLatest: true });
  const { unreadCount } = model;
  model.see(model.messages.map(({ id }) => id));
  await quiet();
  expect(model.unreadCount).toBe(unreadCount);
});

test("a chat whose loaded messages were all deleted goes on with older ones", async () => {
  const model = await account.open("Ben Okafor");
  const loaded = model.messages.map(({ id }) => id);
  await model.deleteMessages(loaded);
  expect(model.messages).toEqual([]);
  void model.loadOlder();
  await settled(model, () => model.messages.length > 10);
  expect(model.messages.at(-1)!.id).toBeLessThan(loaded[0]!);
});

test("a refused page is no end of the chat, and is asked for again when Telegram allows it", async () => {
  const model = await account.open("Ben Okafor");
  await quiet();
  do await model.loadOlder();
  while (account.sent("getChatHistory").at(-1)?.only_local);
  account.refuse("getChatHistory", "429 Too Many Requests: retry after 1");
  const { length } = model.messages;
  expect(await model.loadOlder()).toBe(false);
  expect([model.hasMoreOlder, model.canLoadOlder]).toEqual([true, false]);
  expect(model.olderEnd).toMatchObject({ state: "failed", mustWait: true });
  account.allow("getChatHistory");
  expect(await model.retry("olderEnd")).toBe(false);
  await vi.waitFor(() => expect(model.canLoadOlder).toBe(true), 3000);
  expect(await model.loadOlder()).toBe(true);
  expect(model.messages.length).toBeGreaterThan(length);
});

test("one's own message shows at once, also from an old place and without an answer", async () => {
  const model = await account.open("Ben Okafor");
  for (let page = 0; page < 5; page++) await model.loadOlder();
  await model.loadAroundMessage(model.messages[0]!.id);
  expect(model.hasNewerMessages).toBe(true);
  account.refuse("getChatHistory");
  model.sendFormatted("Here I am", []);
  expect(model.messages.at(-1)?.text).toBe("Here I am");
  account.allow("getChatHistory");
  await model.retry("olderEnd");
  await settled(model, () => model.messages.length > 20);
  expect(model.messages.at(-1)?.text).toBe("Here I am");
});

test("who answers has read what was there, for Telegram too", async () => {
  const model = await account.open("Community Garden");
  const unread = async () =>
    (await account.client.query({ "@type": "getChat", chat_id: model.chatId })).unread_count;
  expect(await unread()).toBeGreaterThan(0);
  model.sendFormatted("Here I am", []);
  const seen = model.messages.map(({ id }) => id);
  model.see(seen);
  await settled(model, () => !model.messages.at(-1)!.isSending);
  // The row is drawn anew a little later.
  model.see(seen);
  await model.markLoadedMessagesRead();
  expect(await unread()).toBe(0);
});

test("what was read before is viewed again where the reader rests, also while others type", async () => {
  const model = await account.open("Ana Ferreira");
  const ids = model.messages.map(({ id }) => id);
  // Past these they only scroll.
  model.see(ids.slice(3, 6));
  for (let turn = 0; turn < 8; turn++) {
    model.see(ids.slice(0, 3));
    await delay(100);
  }
  // The library follows the last 25.
  const places = [
    [20, 45],
    [15, 45],
    [20, 45],
    [0, 3],
    [20, 45],
  ].map(([from, to]) => ids.slice(from, to));
  for (const place of places) {
    model.see(place);
    await delay(500);
  }
  const viewed = account.sent("viewMessages").map(({ message_ids }) => message_ids);
  expect(viewed).toEqual([ids.slice(0, 3), places[0], places[1], places[3], places[4]]);
});

test("whoever looks back in a forum tells nothing of messages that they haven't seen there", async () => {
  const model = await account.open("Community Garden");
  const ids = model.messages.map(({ id }) => id);
  const unread = ids.filter((id) => id > model.lastReadInboxMessageId);
  for (const place of [ids.slice(-3), ids.slice(0, 30), ids.slice(-3)]) {
    model.see(place);
    await delay(600);
  }
  const whole = account.sent("viewMessages").filter(({ source }) => !source);
  const told = whole.flatMap(({ message_ids }) => message_ids as number[]);
  expect(told.filter((id) => unread.includes(id))).toEqual([]);
});

test("in a feed, which also tells of comments, those don't push out the posts that TDLib follows", async () => {
  const model = await account.open("Ana Ferreira", { isFeed: true });
  const ids = model.messages.map(({ id }) => id);
  for (const start of [1, 0]) {
    model.see(ids.slice(start, 31));
    await delay(600);
  }
  expect(account.sent("viewMessages").at(-1)).toMatchObject({ message_ids: [ids[0]] });
});
