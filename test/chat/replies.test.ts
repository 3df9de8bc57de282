import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { outboxMemory } from "../../src/chat/model/outbox/outboxMemory.ts";
import { MessageThread } from "../../src/chat/replies/MessageThread.ts";
import { TdError } from "../../src/tdlib/TdError.ts";
import type { TdObject } from "../../src/tdlib/TdObject.ts";
import { SimulatedAccount } from "./SimulatedAccount.ts";

let account: SimulatedAccount;

beforeEach(async () => {
  account = await SimulatedAccount.start();
});

afterEach(() => account.close());

async function openComments() {
  const channel = await account.open("Slow Kitchen");
  const post = channel.messages.findLast(({ commentCount }) => commentCount > 0)!;
  const thread = new MessageThread(account.account, channel.chatId, post.id);
  const close = thread.open();
  await expect.poll(() => thread.state).toBe("loaded");
  return { channel, post, thread, close };
}

test("a comment stands below its post, and not among the posts", async () => {
  const { channel, thread, close } = await openComments();
  const posts = channel.messages.length;
  const before = thread.replies.length;
  const hasLeft = vi.fn(() => outboxMemory.chatsOf(account.account.td).length);
  await thread.send("Twelve hours, then.", async () => true, hasLeft);
  // Whatever ends in that moment, it is kept by somebody.
  expect(hasLeft).toHaveReturnedWith(1);
  await expect.poll(() => thread.replies.map(({ text }) => text).at(-1)).toBe("Twelve hours, then.");
  expect([thread.replies.length, channel.messages.length]).toEqual([before + 1, posts]);
  close();
});

test("a comment that is refused is never tried as a public post", async () => {
  const { channel, thread, close } = await openComments();
  const { td } = account.account;
  const query = td.query.bind(td);
  const triedIn: unknown[] = [];
  td.query = ((request: TdObject) => {
    if (request["@type"] !== "sendMessage") return query(request as never);
    triedIn.push(request.chat_id);
    return Promise.reject(new TdError(400, "CHAT_WRITE_FORBIDDEN"));
  }) as typeof td.query;
  await expect(thread.send("Hello", async () => true)).rejects.toThrow("CHAT_WRITE_FORBIDDEN");
  expect(triedIn.length).toBeGreaterThan(0);
  expect(triedIn).not.toContain(channel.chatId);
  close();
});

test("a comment counts as sent before the others are loaded again: nobody sends it twice", async () => {
  const { thread, close } = await openComments();
  const { td } = account.account;
  const query = td.query.bind(td);
  td.query = ((request: TdObject) =>
    request["@type"] === "getMessageThreadHistory"
      ? new Promise(() => {})
      : query(request as never)) as typeof td.query;
  await thread.send("Twelve hours, then.", async () => true);
  close();
});

test("a comment that Telegram refuses later leaves the thread, and tells whoever wrote it", async () => {
  const { thread, close } = await openComments();
  const before = thread.replies.length;
  account.answers.sendMessage = { refused: 1, error: "SLOWMODE_WAIT_9" };
  const delivery = await thread.send("Hello", async () => true);
  await expect(delivery!.arrived).rejects.toThrow("SLOWMODE_WAIT_9");
  await expect.poll(() => thread.replies.length).toBe(before);
  close();
});

test("comments that came during a break are there with those before and after them", async () => {
  const channel = await account.open("Slow Kitchen");
  const post = channel.messages.findLast(({ commentCount }) => commentCount > 60)!;
  const whole = new MessageThread(account.account, channel.chatId, post.id);
  whole.open();
  await expect.poll(() => whole.state).toBe("loaded");
  while (whole.olderState !== "complete") await whole.loadOlder();
  const all = whole.replies.map(({ id }) => id);

  // The newest 50 weren't written yet when this one was opened.
  const { td } = account.account;
  const query = td.query.bind(td);
  td.query = ((request: TdObject) =>
    request["@type"] === "getMessageThreadHistory"
      ? query({ ...request, from_message_id: all.at(-50) } as never)
      : query(request as never)) as typeof td.query;
  const thread = new MessageThread(account.account, channel.chatId, post.id);
  thread.open();
  await expect.poll(() => thread.state).toBe("loaded");
  td.query = query;
  const known = thread.replies.length;
  const { chat_id } = await td.query({
    "@type": "getMessageThread",
    chat_id: channel.chatId,
    message_id: post.id,
  });
  account.tell({ "@type": "zelkMessagesSkipped", chat_id, next_message_id: all.at(-1) });
  await expect.poll(() => thread.replies.map(({ id }) => id)).toEqual(all.slice(-known - 50));
  await thread.loadOlder();
  expect(thread.replies.map(({ id }) => id)).toEqual(all.slice(-known - 50 - 30));
});

test("long threads come page by page, each comment once, without the post itself", async () => {
  const channel = await account.open("Slow Kitchen");
  const post = channel.messages.findLast(({ commentCount }) => commentCount > 60)!;
  const thread = new MessageThread(account.account, channel.chatId, post.id);
  const close = thread.open();
  await expect.poll(() => thread.state).toBe("loaded");
  expect(thread.replies.length).toBeLessThanOrEqual(30);
  while (thread.olderState !== "complete") await thread.loadOlder();
  expect(thread.replies.length).toBe(post.commentCount);
  expect(new Set(thread.replies.map(({ id }) => id)).size).toBe(post.commentCount);
  close();
});
