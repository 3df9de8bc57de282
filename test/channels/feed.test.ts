import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import type { World } from "../../simulator/state/World.ts";
import { TopicFeed } from "../../src/channels/feed/TopicFeed.ts";
import type { TranscriptView } from "../../src/chat/screen/state/TranscriptView.ts";
import { quiet, SimulatedAccount } from "../chat/SimulatedAccount.ts";
import { writeUnheard } from "../support/writeUnheard.ts";

const forum = "Community Garden";
const services = { ghostMode: { suppressReadReceipts: false } };

const worlds = new Map<number, World>();
let telegram: SimulatedAccount;
let feed: TopicFeed | undefined;

/** What the feed asks of a browser. */
function standInForBrowser(): void {
  const nowhere = { addEventListener: () => {}, removeEventListener: () => {} };
  vi.stubGlobal("window", nowhere);
  vi.stubGlobal("document", { ...nowhere, visibilityState: "visible", hasFocus: () => true });
  vi.stubGlobal("requestAnimationFrame", (run: () => void) => setTimeout(run));
  vi.stubGlobal("cancelAnimationFrame", clearTimeout);
}

beforeEach(async () => {
  standInForBrowser();
  worlds.clear();
  telegram = await SimulatedAccount.start({ history: 400, worlds });
});

afterEach(async () => {
  feed?.dispose();
  telegram.close();
  // What was put off until the next frame still needs the browser.
  await quiet();
});

/** The reader is always at the end of what is there. */
const atTheEnd: TranscriptView = {
  show: () => {},
  focusList: () => {},
  anchor: "end",
  isMoving: false,
  boxOf: () => ({ top: 0, bottom: 100 }),
  height: 800,
  headroom: 8,
  rowsInView: [],
  isOnScreen: true,
  offset: 10_000,
  distanceToEnd: 0,
  isUserScrolling: false,
  isMovedByHand: false,
  isAiming: false,
  isMovingUp: false,
};

function open(topicId?: number): TopicFeed {
  const chat = { chatId: telegram.chatId(forum), title: forum };
  feed = new TopicFeed(telegram.account, services, chat, topicId);
  feed.open();
  return feed;
}

test("a topic is read to its beginning without a gap", async () => {
  const shown = open(3);
  await vi.waitFor(() => expect(shown.posts.length).toBeGreaterThan(0));
  shown.attach(atTheEnd);
  await vi.waitFor(() => {
    shown.onMove();
    expect(shown.model.hasMoreOlder).toBe(false);
  }, 10_000);
  const expected: number[] = [];
  for (let from = 0; ; from = expected.at(-1)!) {
    const { messages } = await telegram.account.td.query({
      "@type": "getForumTopicHistory",
      chat_id: shown.model.chatId,
      forum_topic_id: 3,
      from_message_id: from,
      offset: 0,
      limit: 100,
    });
    const added = messages.filter((message) => message && !expected.includes(message.id));
    if (added.length === 0) break;
    expected.push(...added.map((message) => message!.id));
  }
  // The topic begins with the word that somebody created it.
  expected.pop();
  const found = shown.posts.flatMap((post) => [
    ...post.messageIds,
    ...shown.commentsOf(post).flatMap(({ messageIds }) => messageIds),
  ]);
  expect([...new Set(found)].sort((a, b) => b - a)).toEqual(expected);
});

test("a refusal isn't taken for an empty topic, and can be tried again", async () => {
  telegram.refuse("getForumTopicHistory");
  telegram.refuse("getChatHistory");
  telegram.refuse("getForumTopic");
  telegram.refuse("getForumTopics");
  const shown = open(3);
  shown.attach(atTheEnd);
  await vi.waitFor(() => {
    shown.onMove();
    expect(shown.hasFailed).toBe(true);
  }, 10_000);
  expect(shown.isEmpty).toBe(false);
  for (const request of ["getForumTopicHistory", "getChatHistory", "getForumTopic"] as const)
    telegram.allow(request);
  void shown.model.retry("olderEnd");
  await vi.waitFor(() => expect(shown.posts.length).toBeGreaterThan(20), 10_000);
});

test("a new topic is empty", async () => {
  const { forum_topic_id: topicId } = await telegram.account.td.query({
    "@type": "createForumTopic",
    chat_id: telegram.chatId(forum),
    name: "Nobody yet",
  });
  const shown = open(topicId);
  await vi.waitFor(() => expect(shown.isEmpty).toBe(true), 10_000);
  expect(shown.hasFailed).toBe(false);
});

test("a post isn't the answer or the edit that waits in the topic's chat", async () => {
  const topicId = 3;
  const chat = await telegram.open(forum, { topicId });
  await chat.sendFormatted("I have two spades", []);
  await vi.waitFor(() => expect(chat.messages.at(-1)).toMatchObject({ isSending: false }));
  const own = chat.messages.at(-1)!;
  chat.setReply(own);
  chat.onDisappear();
  chat.dispose();
  const { model } = open(topicId);
  await vi.waitFor(() => expect(model.isInitialLoadDone).toBe(true));
  telegram.refuse("editMessageText");
  await expect(model.editMessageText(own.id, "I have a spade", [])).rejects.toThrow("REFUSED");
  await quiet();
  expect(model).toMatchObject({ replyTo: undefined, editing: undefined, draftText: "" });
  expect(model.unfinishedEdit(own).content?.text).toBe("I have a spade");
  expect(telegram.kept.some((entry) => entry.startsWith("unfinishedForm.answer."))).toBe(true);
});

test("a comment leaves the half-written post alone, here and at Telegram", async () => {
  const { model } = open(3);
  await vi.waitFor(() => expect(model.messages.length).toBeGreaterThan(0));
  await model.post.whenKnown;
  model.post.message = { text: "Half a sen", entities: [] };
  model.post.save();
  await model.sendText({ text: "Well said", entities: [] }, { answered: model.messages.at(-1) });
  await telegram.files.write("/a.jpg", new Uint8Array([1]));
  const items = [{ path: "/a.jpg", kind: "photo" as const }];
  const bundle = { items, caption: "Look", sendAsFile: false, quality: "compressed" } as const;
  await model.sendMediaBundle(bundle, { answered: model.messages.at(-1) });
  await quiet();
  expect(telegram.sent("sendMessage")).toMatchObject(Array(2).fill({ reply_to: {} }));
  expect(model.post.message.text).toBe("Half a sen");
  expect(telegram.sent("setChatDraftMessage")).toMatchObject([{ draft_message: {} }]);
});

test("leads to what the user posts, but not back to it when somebody takes back what followed", async () => {
  const shown = open(3);
  await vi.waitFor(() => expect(shown.posts.length).toBeGreaterThan(0));
  const { model } = shown;
  const show = vi.fn();
  shown.attach({ ...atTheEnd, show });
  const newest = () => model.message(shown.posts[0]!.messageIds[0]!)!;
  await model.sendFormatted("I have two spades", []);
  await vi.waitFor(() => expect(newest()).toMatchObject({ text: "I have two spades", isSending: false }));
  expect(show).toHaveBeenCalledTimes(2);

  const { chatId: chat_id } = model;
  const { last_message: own } = await telegram.account.td.query({ "@type": "getChat", chat_id });
  const id = own!.id + 2 ** 20;
  telegram.tell({ "@type": "updateNewMessage", message: { ...own!, id, is_outgoing: false } });
  await vi.waitFor(() => expect(newest().id).toBe(id));
  const news = { chat_id, message_ids: [id], is_permanent: true, from_cache: false };
  telegram.tell({ "@type": "updateDeleteMessages", ...news });
  await vi.waitFor(() => expect(newest().id).toBe(own!.id));
  expect(show).toHaveBeenCalledTimes(2);
});

test("among all posts only those that were seen are read, also in their topics", async () => {
  const shown = open();
  const { topics, chats } = telegram.account;
  const list = topics.of(shown.model.chatId);
  await list.load();
  await vi.waitFor(() => expect(shown.model.isInitialLoadDone).toBe(true));
  const left = () => [
    chats.find(list.chatId)!.unreadCount,
    list.topics.reduce((sum, { unreadCount }) => sum + unreadCount, 0),
  ];
  const [all = 0] = left();
  expect(all).toBeGreaterThan(2);
  const inView = shown.posts.map(({ key }) => ({ row: key, top: 0, isEndInView: true }));
  shown.attach({ ...atTheEnd, offset: 0, rowsInView: inView.slice(0, 1) });
  shown.onMove();
  await quiet();
  expect(left()[0]).toBeGreaterThan(all / 2);
  shown.attach({ ...atTheEnd, offset: 0, rowsInView: inView });
  shown.onMove();
  await vi.waitFor(() => expect(left()).toEqual([0, 0]));
  await vi.waitFor(() => expect(telegram.sent("viewMessages").some(({ source }) => !source)).toBe(true));
});

describe("so much came during a break that the library tells only of the last", () => {
  const setNetwork = (type: "networkTypeNone" | "networkTypeWiFi") =>
    telegram.client.query({ "@type": "setNetworkType", type: { "@type": type } });

  const numbers = (count: number) => Array.from({ length: count }, (_, index) => `Number ${index + 1}`);
  const write = (texts: readonly string[], topicId: number) =>
    writeUnheard([...worlds.values()][0]!, telegram.chatId(forum), texts, topicId);

  /** Others write 300 posts, and one more in another topic, while the reader is at some post. */
  async function miss(topicId?: number) {
    const shown = open(topicId);
    await telegram.account.topics.of(shown.model.chatId).load();
    await vi.waitFor(() => expect(shown.model.isInitialLoadDone).toBe(true));
    const show = vi.fn();
    shown.attach({ ...atTheEnd, offset: 500, distanceToEnd: 10_000, show });
    await setNetwork("networkTypeNone");
    write(numbers(300), 3);
    write(["Elsewhere"], 1);
    await setNetwork("networkTypeWiFi");
    await vi.waitFor(() => expect(shown.hasMoreNew).toBe(true));
    return { shown, show };
  }

  test.each([
    [undefined, 301],
    [3, 300],
  ])("all new posts are counted (topic %s)", async (topicId, newCount) => {
    const { shown } = await miss(topicId);
    await vi.waitFor(() => {
      shown.onMove();
      expect(shown).toMatchObject({ newCount, hasMoreNew: false });
    }, 10_000);
  });

  test.each([
    [undefined, "Elsewhere"],
    [3, "Number 300"],
  ])("one tap leads to the newest (topic %s)", async (topicId, text) => {
    telegram.answers.getForumTopics = { takes: 300 };
    const { shown, show } = await miss(topicId);
    await shown.returnToNewest();
    const newest = shown.posts[0]!;
    expect(shown.model.message(newest.messageIds[0]!)?.text).toBe(text);
    expect(show).toHaveBeenLastCalledWith({ row: newest.key, top: 8 });
    await quiet();
    expect(shown).toMatchObject({ newCount: 0, hasMoreNew: false });
    expect(shown.model.unreadCount).toBe(0);
    const list = telegram.account.topics.of(shown.model.chatId);
    await list.whenRenewed();
    await quiet();
    await list.load();
    expect(list.topics.length).toBeGreaterThan(3);
    const unread = list.topics.filter(({ unreadCount }) => unreadCount > 0).map(({ id }) => id);
    if (topicId === undefined) expect(unread).toEqual([]);
    else expect(unread).not.toContain(topicId);
  });

  test.each([undefined, 3])(
    "they stand below the post that the reader wrote meanwhile (topic %s)",
    async (topicId) => {
      const shown = open(topicId);
      await vi.waitFor(() => expect(shown.model.isInitialLoadDone).toBe(true));
      shown.attach({ ...atTheEnd, offset: 0, distanceToEnd: 10_000 });
      await setNetwork("networkTypeNone");
      void shown.model.sendText({ text: "My post", entities: [] }, { topicId: 3 });
      await quiet();
      write(numbers(1500), 3);
      const textOf = (index: number) => shown.model.message(shown.posts[index]!.messageIds[0]!)?.text;
      // It isn't out of sight for a moment.
      const onTop = new Set<string | undefined>();
      shown.addListener(() => onTop.add(textOf(0)));
      await setNetwork("networkTypeWiFi");
      await vi.waitFor(() => expect(textOf(1)).toBe("Number 1500"));
      await quiet();
      expect([...onTop]).toEqual(["My post"]);
      shown.attach({ ...atTheEnd, offset: 10_000 });
      await vi.waitFor(() => {
        shown.onMove();
        expect(shown.posts.length).toBeGreaterThan(1502);
      }, 10_000);
      expect(numbers(1500).map((_, index) => textOf(index + 1))).toEqual(numbers(1500).reverse());
    },
  );

  test("a refusal leaves the reader where they are, and two taps are one", async () => {
    const { shown, show } = await miss(3);
    telegram.refuse("getForumTopicHistory");
    const before = shown.newCount;
    show.mockClear();
    await shown.returnToNewest();
    expect(show).not.toHaveBeenCalled();
    expect(shown).toMatchObject({ newCount: before, isJumping: false });
    expect(telegram.sent("viewMessages")).toEqual([]);

    telegram.answers.getForumTopicHistory = { takes: 100 };
    const { generation } = shown.model.window;
    const taps = [shown.returnToNewest(), shown.returnToNewest()];
    expect(shown.isJumping).toBe(true);
    await Promise.all(taps);
    expect(shown.model.window.generation).toBe(generation + 1);
    expect(show).toHaveBeenCalled();
  });
});
