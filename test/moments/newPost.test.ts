import { afterEach, beforeEach, expect, test } from "vitest";
import type { messageSendOptions$Input } from "../../protocol/generated/td.ts";
import { Deferred } from "../../src/base/Deferred.ts";
import { NewPost } from "../../src/moments/creation/NewPost.ts";
import { platform } from "../../src/platform/Platform.ts";
import { SimulatedAccount } from "../chat/SimulatedAccount.ts";

let account: SimulatedAccount;

beforeEach(async () => {
  account = await SimulatedAccount.start();
});

afterEach(() => account.close());

test("a post that is refused, at once or later, stays with whoever wrote it and not in the channel", async () => {
  const { newPost } = account.account;
  const channel = await account.open("Mara's Plants");
  const posts = channel.messages.length;
  for (const isRefusedAtOnce of [true, false]) {
    newPost.change({ text: "Three **lemons**" });
    account.answers.sendMessage = { refused: 1, error: "CHAT_RESTRICTED", isRefusedAtOnce };
    await expect(newPost.publish(channel.chatId, account.account)).rejects.toThrow("CHAT_RESTRICTED");
    expect([newPost.text, newPost.isBusy]).toEqual(["Three **lemons**", false]);
    await expect.poll(() => channel.messages.length).toBe(posts);
  }
  delete account.answers.sendMessage;
  // Two fast clicks publish it once.
  const results = await Promise.all([
    newPost.publish(channel.chatId, account.account),
    newPost.publish(channel.chatId, account.account),
  ]);
  expect([results, newPost.text]).toEqual([[true, false], ""]);
  await expect.poll(() => channel.messages.at(-1)?.text).toBe("Three lemons");
  expect(channel.messages.length).toBe(posts + 1);
});

test.each(["the same channel", "another one"])(
  "the next post is for %s when one is refused",
  async (next) => {
    const { newPost } = account.account;
    const channel = await account.open("Mara's Plants");
    const { chatId } = channel;
    for (const files of [account.files, platform().files]) await files.write("/lemon.jpg", new Uint8Array(9));
    await newPost.photos.bringBack(["/lemon.jpg"]);
    newPost.change({ text: "Three lemons" });
    account.answers.sendMessage = { refused: 1, isRefusedAtOnce: false };
    const hasLeft = new Deferred<void>();
    const publishing = newPost.publish(chatId, account.account, hasLeft.resolve);
    await hasLeft.promise;
    expect([newPost.isBusy, newPost.isEmpty]).toEqual([false, true]);
    const isForSame = next === "the same channel";
    newPost.change({ text: "One marrow", channelId: isForSame ? chatId : chatId + 1 });
    const photos = () => newPost.photos.items.map(({ name }) => name);
    if (isForSame) {
      await expect(publishing).rejects.toThrow();
      expect(newPost.text).toBe("Three lemons\n\nOne marrow");
      await expect.poll(photos).toEqual(["lemon.jpg"]);
      return;
    }
    expect(await publishing).toBe(false);
    expect([newPost.text, newPost.channelId, ...photos()]).toEqual(["One marrow", chatId + 1]);
    // It can be sent again from there.
    const last = () => channel.messages.at(-1);
    await expect.poll(last).toMatchObject({ sourceText: "Three lemons", isFailed: true });
    delete account.answers.sendMessage;
    await channel.retryMessage(last()!.id);
    await expect.poll(last).toMatchObject({ sourceText: "Three lemons", isFailed: false });
  },
);

test("what makes no album with photos stands below them, and all or nothing is published", async () => {
  const { newPost } = account.account;
  const channel = await account.open("Mara's Plants");
  const posts = channel.messages.length;
  const beginnings = { "/waves.gif": "GIF89a", "/lemon.jpg": "\xff\xd8\xff", "/tree.jpg": "\xff\xd8\xff" };
  const paths = Object.keys(beginnings);
  for (const [path, beginning] of Object.entries(beginnings))
    for (const files of [account.files, platform().files])
      await files.write(path, Buffer.from(beginning, "latin1"));
  await newPost.photos.bringBack(paths);
  newPost.change({ text: "The garden" });
  // The album isn't.
  account.answers.sendMessage = { refused: 1, isRefusedAtOnce: false };
  await expect(newPost.publish(channel.chatId, account.account)).rejects.toThrow();
  await expect.poll(() => channel.messages.length).toBe(posts);
  await expect.poll(() => newPost.photos.items.length).toBe(3);
  delete account.answers.sendMessage;
  expect(await newPost.publish(channel.chatId, account.account)).toBe(true);
  const published = () => channel.messages.slice(posts).map((post) => [post.contentType, post.sourceText]);
  await expect.poll(published).toEqual([
    ["messagePhoto", "The garden"],
    ["messagePhoto", ""],
    ["messageAnimation", ""],
  ]);
});

test("a choice is that of one post: it is there after a reload, and not in the next post", async () => {
  const { newPost, td } = account.account;
  const { chatId } = await account.open("Mara's Plants");
  const silence: unknown[] = [];
  const { query } = td;
  td.query = (request, ...more) => {
    const { options } = request as { options?: messageSendOptions$Input };
    if (request["@type"] === "sendMessage") silence.push(options?.disable_notification);
    return query.call(td, request, ...more) as never;
  };
  newPost.change({ text: "A comma was wrong", channelId: chatId, isSilent: true });
  const later = new NewPost(td);
  expect([later.text, later.channelId, later.notifiesSubscribers]).toEqual([
    "A comma was wrong",
    chatId,
    false,
  ]);
  await later.publish(chatId, account.account);
  expect(newPost.channelId).toBeUndefined();
  newPost.change({ text: "Free lemons" });
  await newPost.publish(chatId, account.account);
  expect(silence).toEqual([true, undefined]);
  // Nor does it outlive a run in which nothing was written for it.
  newPost.change({ channelId: chatId, isSilent: true });
  const next = new NewPost(td);
  expect([next.channelId, next.notifiesSubscribers]).toEqual([undefined, true]);
});

test("only the channels in which the user may publish are offered", async () => {
  const { chats } = account.account;
  await chats.loadAll("main", () => true);
  const own = () => chats.list("main").filter(({ canPublish }) => canPublish);
  expect(own().map(({ title }) => title)).toEqual(["Mara's Plants"]);
  const { chatId } = own()[0]!;
  const group = account.account.people.group(chatId)!;
  account.tell({
    "@type": "updateSupergroup",
    supergroup: { ...group, status: { "@type": "chatMemberStatusMember", tag: "", member_until_date: 0 } },
  });
  chats.publish();
  expect(own()).toEqual([]);
});
