/*
 * Tests how history is paged, what the local database has of it, and what the library tells after
 * a break in the connection. Message number n has the id n · 2²⁰, so many tests divide ids and
 * compare plain numbers. The tests of breaks set up a storm of new messages, which
 * `testGetDifference` then brings in. The client is shared through a variable that each test sets
 * anew.
 */
import { afterEach, expect, test } from "vitest";
import { processorTime } from "../test/support/processorTime.ts";
import type { StormOptions } from "./SimulatorOptions.ts";
import { SimulatorClient } from "./testing/SimulatorClient.ts";

let client: SimulatorClient;
// Closes the client before looking at its faults, so each test also fails if the simulator
// reported one on the way.
afterEach(() => {
  client.close();
  expect(client.faults).toEqual([]);
});

/**
 * Gives the first hit. If there is none, the result is undefined in spite of the type.
 */
async function chatNamed(title: string): Promise<number> {
  const { chat_ids } = await client.ask("searchChats", { query: title, limit: 1 });
  return chat_ids[0] as number;
}

test("pages from the database and from the server join without gaps", async () => {
  client = await SimulatorClient.signedIn({ history: 700 });
  const chat_id = await chatNamed("Slow Hikers");
  const seen: number[] = [];
  for (;;) {
    // Starts at the newest message with 0, then goes on from the oldest id seen. A page may be
    // shorter than 40, so only an empty one ends the loop.
    const messages = await client.history({ chat_id, from_message_id: seen.at(-1) ?? 0, limit: 40 });
    if (messages.length === 0) break;
    seen.push(...messages.map(({ id }) => id));
  }
  // Runs from 700 · 2²⁰ down to 1 · 2²⁰. A gap, a repeated message or a wrong order at a page's
  // edge would show here.
  expect(seen).toEqual(Array.from({ length: 700 }, (_, index) => (700 - index) * 2 ** 20));

  // Reversed, the ids go from old to new, so the dates must never fall.
  const dates = await client.ask("getMessages", { chat_id, message_ids: [...seen].reverse() });
  const times = dates.messages.map((message) => message?.date ?? 0);
  expect(times).toEqual([...times].sort((a, b) => a - b));
});

test("what a jump loaded stays apart from the newest messages in the database", async () => {
  client = await SimulatorClient.signedIn({ history: 5000 });
  const chat_id = await chatNamed("Slow Hikers");
  const middle = 2500 * 2 ** 20;
  const page = { chat_id, from_message_id: middle, offset: -10, limit: 20 };
  // Has to come before the next request, which loads this very page into the database.
  expect(await client.history({ ...page, only_local: true })).toEqual([]);
  const around = await client.history(page);
  // Offset -10 and limit 20 give 2509 down to 2490: nine newer messages, number 2500 itself and
  // ten older ones.
  expect(around.map(({ id }) => id / 2 ** 20)).toEqual(
    Array.from({ length: 20 }, (_, index) => 2509 - index),
  );
  // Without an offset only older messages count: 2499 to 2490, which makes ten. The limit of 100
  // isn't reached, because the database has a gap below them.
  const local = await client.history({ chat_id, from_message_id: middle, limit: 100, only_local: true });
  expect(local).toHaveLength(10);
});

test("asked for the newest messages the library first gives the last one alone, and fetches others meanwhile", async () => {
  client = await SimulatorClient.signedIn({ history: 700 });
  const chat_id = await chatNamed("Slow Hikers");
  const numbers = async (from: number, more = {}) =>
    (await client.history({ chat_id, from_message_id: from * 2 ** 20, limit: 40, ...more })).map(
      ({ id }) => id / 2 ** 20,
    );
  const down = (from: number, to: number) => Array.from({ length: from - to + 1 }, (_, at) => from - at);
  expect(await numbers(0)).toEqual([700]);
  // The same question again, now without the server: 700 down to 661 are forty messages, fetched
  // since the first answer.
  expect(await numbers(0, { only_local: true })).toEqual(down(700, 661));

  // Newer messages come from the database only if it has all that are wanted.
  await numbers(300);
  // The offset reaches as far as the limit, so the page ends with the starting message itself:
  // from 280 these are 320 down to 280, or 41 messages.
  const newer = { offset: -41, limit: 41 };
  expect(await numbers(280, { ...newer, only_local: true })).toEqual([]);
  expect(await numbers(280, newer)).toEqual(down(320, 280));
});

// The last two columns are the messages that came during the break and those the library tells one
// by one. In the supergroup 101 is one too many and only one is told; the private chat still tells
// all.
test.each([
  ["supergroup", "Canal Street 14", 100, 100],
  ["supergroup", "Canal Street 14", 101, 1],
  ["private chat", "Ana Ferreira", 101, 101],
])("after a break in a %s (%s) with %i messages the library tells %i", async (_, title, updates, count) => {
  const storm = { updates, kinds: ["updateNewMessage"], chatIds: [0] } satisfies StormOptions;
  client = await SimulatorClient.signedIn({ storm });
  // The chat's id is known only after signing in. The simulator holds this same object, so it must
  // be changed in place, before the difference is asked for.
  storm.chatIds = [await chatNamed(title)];
  const { unread_count } = await client.ask("getChat", { chat_id: storm.chatIds[0]! });
  // Marks the end of the updates from signing in, which must not be counted.
  const before = client.updates.length;
  await client.ask("testGetDifference", {});
  const told = client.updates.slice(before);
  const arrived = told.filter((update) => update["@type"] === "updateNewMessage");
  // A chat whose messages were skipped first loses its last message, told by an update without
  // one.
  const withdrawn = told.filter(
    (update) => update["@type"] === "updateChatLastMessage" && !update.last_message,
  );
  expect([arrived.length, withdrawn.length]).toEqual([count, count === 1 ? 1 : 0]);
  // The count may arrive after the answer, hence the poll. It rises by all messages, even if only
  // one of them was told.
  await expect
    .poll(() => client.all("updateChatReadInbox").at(-1)?.unread_count)
    .toBe(unread_count + updates);
});

test("when it skips messages the library forgets what was read without a connection", async () => {
  const storm = { updates: 101, kinds: ["updateNewMessage"], chatIds: [0] } satisfies StormOptions;
  client = await SimulatorClient.signedIn({ storm });
  const chat_id = await chatNamed("Canal Street 14");
  storm.chatIds = [chat_id];
  const { last_read_inbox_message_id, unread_count, last_message } = await client.ask("getChat", { chat_id });
  const lastRead = () => client.all("updateChatReadInbox").at(-1);
  // The chat is read while offline, so the zero below is only the library's own count.
  await client.ask("setNetworkType", { type: { "@type": "networkTypeNone" } });
  await client.ask("viewMessages", { chat_id, message_ids: [last_message!.id], force_read: true });
  expect(lastRead()).toMatchObject({ chat_id, unread_count: 0 });
  // Not awaited until the network is back, since the request is made while there is no connection.
  const difference = client.ask("testGetDifference", {});
  await client.ask("setNetworkType", { type: { "@type": "networkTypeWiFi" } });
  await difference;
  // Both the read position and the count are those from before the offline reading, with the 101
  // new messages added.
  expect(lastRead()).toMatchObject({ chat_id, last_read_inbox_message_id, unread_count: unread_count + 101 });
});

test("a chat of 200,000 messages opens as quickly as a short one", async () => {
  client = await SimulatorClient.signedIn();
  const chat_id = await chatNamed("Canal Street 14");
  const newest = await client.history({ chat_id, limit: 50 });
  expect(newest[0]?.id).toBe(200_000 * 2 ** 20);
  // Measures processor time, so that waiting doesn't count, and starts after the newest page has
  // been loaded.
  const start = processorTime();
  const oldest = await client.history({ chat_id, from_message_id: 60 * 2 ** 20, limit: 100 });
  const byDate = await client.ask("getChatMessageByDate", { chat_id, date: oldest[10]?.date ?? 0 });
  expect(processorTime() - start).toBeLessThan(200);
  // Below number 60 there are only 59 messages, so the page ends at the chat's first one, short of
  // its limit.
  expect(oldest).toHaveLength(59);
  expect(byDate.date).toBe(oldest[10]?.date);
});
