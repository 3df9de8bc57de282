import { afterEach, beforeEach, expect, onTestFinished, test, vi } from "vitest";
import { outboxMemory } from "../../src/chat/model/outbox/outboxMemory.ts";
import { StoryReply } from "../../src/moments/stories/StoryReply.ts";
import { StoryShow } from "../../src/moments/stories/StoryShow.ts";
import { SimulatedAccount } from "../chat/SimulatedAccount.ts";

let account: SimulatedAccount;

beforeEach(async () => {
  account = await SimulatedAccount.start();
  await account.account.stories.load();
});

afterEach(() => account.close());

async function watchAll(canBeSeen: boolean): Promise<string[]> {
  const { rows } = account.account.stories;
  const seen: string[] = [];
  let isOver = false;
  const show = new StoryShow(
    account.account,
    rows[0]!.chatId,
    () => canBeSeen,
    () => {
      isOver = true;
    },
  );
  show.start();
  while (!isOver) {
    await expect.poll(() => show.state).toBe("loaded");
    seen.push(`${show.current!.chatId}:${show.current!.storyId}`);
    show.next();
  }
  show.dispose();
  return seen;
}

test("leads through all stories of all chats once, although what was seen changes on the way", async () => {
  const { stories } = account.account;
  const all = stories.rows.flatMap(({ chatId, storyIds }) => storyIds.map((id) => `${chatId}:${id}`));
  expect(all.length).toBeGreaterThan(5);
  expect(await watchAll(true)).toEqual(all);
  await expect.poll(() => stories.rows.every(({ unreadId }) => unreadId === undefined)).toBe(true);
});

test("one that came while its viewer was at another window is seen once they are back", async () => {
  const { chatId } = account.account.stories.rows[0]!;
  const show = new StoryShow(account.account, chatId, () => true, vi.fn());
  onTestFinished(() => show.dispose());
  show.watch(false);
  show.start();
  await expect.poll(() => show.state).toBe("loaded");
  expect(account.sent("openStory")).toEqual([]);
  show.watch(true);
  expect(account.sent("openStory")).toHaveLength(1);
});

test("nobody learns of it in ghost mode", async () => {
  await watchAll(false);
  expect([...account.sent("openStory"), ...account.sent("closeStory")]).toEqual([]);
});

test("a story that is overtaken never shows in the current of the next one", async () => {
  const { rows } = account.account.stories;
  const show = new StoryShow(
    account.account,
    rows[0]!.chatId,
    () => true,
    () => {},
  );
  show.start();
  show.next();
  show.next();
  const wanted = show.current!.storyId;
  await expect.poll(() => show.state).toBe("loaded");
  expect(show.story!.id).toBe(wanted);
  expect(account.sent("openStory").map(({ story_id }) => story_id)).toEqual([wanted]);
  show.dispose();
});

test("an answer goes to the chat with whoever posted the story, and a late refusal is told", async () => {
  const { stories } = account.account;
  const [{ chatId, storyIds }] = stories.rows as [(typeof stories.rows)[number]];
  const reply = new StoryReply(account.account, { chatId, id: storyIds[0]! });
  const hasLeft = vi.fn(() => outboxMemory.chatsOf(account.account.td));
  const sent = await reply.send("What a view", async () => true, hasLeft);
  expect(hasLeft).toHaveReturnedWith([chatId]);
  await sent!.arrived;
  expect(account.sent("sendMessage")).toMatchObject([
    { chat_id: chatId, reply_to: { story_poster_chat_id: chatId, story_id: storyIds[0] } },
  ]);
  account.answers.sendMessage = { refused: 1, error: "USER_IS_BLOCKED" };
  const refused = await reply.send("Again", async () => true);
  await expect(refused!.arrived).rejects.toThrow("USER_IS_BLOCKED");
});
