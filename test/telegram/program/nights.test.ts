import { expect, it } from "vitest";
import { ReadersEye } from "../../support/ReadersEye.ts";
import { addForum } from "../world/addForum.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import type { ServerTopic } from "../world/ServerTopic.ts";
import { describeProgram } from "./describeProgram.ts";

interface Conversation {
  readonly name: string;
  readonly chat: ServerChat;
  readonly topic?: ServerTopic;
  /** Who writes there. */
  readonly from: number;
}

/** The line above what is new is in view, right above this message. */
function isBelowLine(bubble: Element): boolean {
  const view = bubble.closest("section")!;
  const line = [...view.querySelectorAll("h2")].findLast((one) => one.textContent === "New messages below");
  const top = line?.getBoundingClientRect().top ?? 0;
  const below = bubble.getBoundingClientRect().top - top;
  return top > view.getBoundingClientRect().top && below > 0 && below < 100;
}

describeProgram("what came while nobody looked, over the real library", (given) => {
  const { mia, account, others, telegram, ana, bob, group, club, news } = given;
  const { forum, long } = addForum(account, 603, [ana.id, bob.id]);
  forum.readInbox = forum.newest!.id;
  for (const topic of forum.topics.values()) topic.readInbox = forum.readInbox;
  const cleo = account.addPerson({ id: 1003, firstName: "Cleo", isContact: true });
  const family = account.openChat("group", 502, { title: "Family" }, [account.me, ana.id]);
  const daily = account.openChat("channel", 604, { title: "Daily" });
  for (const chat of [cleo, family, daily]) chat.readTo(account.addMessage(chat, chat.writerId, "Hello").id);
  club.messages[4]!.isPinned = true;

  const bigClub: Conversation = { name: "Big club", chat: club, from: ana.id };
  const longTopic: Conversation = { name: "Long topic", chat: forum, topic: long, from: ana.id };
  const channel: Conversation = { name: "News", chat: news, from: -news.id };
  const friend: Conversation = { name: "Bob Bauer", chat: bob, from: bob.id };
  const chats: readonly Conversation[] = [
    bigClub,
    channel,
    friend,
    { name: "Ana Lima", chat: ana, from: ana.id },
    { name: "Cleo", chat: cleo, from: cleo.id },
    { name: "Small group", chat: group, from: bob.id },
    { name: "Family", chat: family, from: ana.id },
    { name: "Daily", chat: daily, from: -daily.id },
  ];

  let eye: ReadersEye;
  const open = async ({ name, topic }: Conversation) => {
    if (topic) await mia.openTopic(forum.info.title, name);
    else await mia.open(name);
    eye ??= await ReadersEye.open(mia.page, /w\d+\./);
  };
  const button = (name: string | RegExp) => mia.page.getByRole("main").getByRole("button", { name }).last();
  const unreadIn = ({ chat, topic }: Conversation) => account.unreadIn(chat, topic).map(({ text }) => text);

  let written = 0;
  /** Each text is there only once. */
  const write = ({ chat, topic, from }: Conversation, count: number): string[] =>
    Array.from({ length: count }, () => {
      written += 1;
      return others.say(chat, from, `w${written}.`, { thread: topic && chat.threadOf(topic.id) }).text;
    });

  const isInView = (text: string, message: string) =>
    expect.poll(() => eye.inView(), { message }).toContain(text);

  const newestIn = ({ chat, topic }: Conversation) => (topic ? chat.thread(topic.id) : chat.messages).at(-1)!;

  /** The newest message is before the reader, and nothing is left. */
  const isAtNewest = async (one: Conversation) => {
    await isInView(newestIn(one).text, one.name);
    await expect.poll(() => unreadIn(one), { message: one.name }).toEqual([]);
  };

  /** The list of chats knows of everything. */
  const isListed = (one: Conversation) =>
    expect
      .poll(() => mia.row(one.name).getAttribute("aria-label"))
      .toSatisfy((label) => label.includes(`, ${unreadIn(one).length} unread messages,`));

  it.each([
    ["at once", { left: bigClub, count: 40, mostAtOnce: 1000 }],
    ["in portions", { left: longTopic, count: 40, mostAtOnce: 15 }],
    ["only in part", { left: channel, count: 150, mostAtOnce: 1000 }],
  ])("is read from the first message on when it is told %s", async (_, { left, count, mostAtOnce }) => {
    account.mostAtOnce = mostAtOnce;
    write(left, 1);
    await open(left);
    await mia.pressInMessages("End");
    await isAtNewest(left);
    const night = telegram.line.breakDown();
    const texts = [left, ...chats.filter((one) => one !== left)].map((one) => ({
      one,
      news: write(one, count),
    }));
    night.end();
    for (const { one, news } of texts) {
      const [first = ""] = news;
      if (one !== left) await open(one);
      await isInView(first, one.name);
      await expect.poll(() => mia.bubble(first).evaluate(isBelowLine), { message: one.name }).toBe(true);
      const isWhatWasNotSeen = async (count: number) => {
        const inView = await eye.inView();
        // Whether a row at the edge was seen is a matter of a pixel.
        return Math.abs(news.filter((text) => !inView.includes(text)).length - count) <= 1;
      };
      const told = async () => Number.parseInt((await button(/new messages$/).textContent())!, 10);
      await expect.poll(async () => isWhatWasNotSeen(await told()), { message: one.name }).toBe(true);
      // The library takes some seconds to tell Telegram.
      if (one === left) await expect.poll(() => isWhatWasNotSeen(unreadIn(one).length)).toBe(true);
      await button(/new messages$/).click();
      await isAtNewest(one);
    }
  });

  it.each([
    ["in the tunnel", bigClub],
    ["at once when the line is back", longTopic],
  ])("isn't hidden before what somebody wrote %s", async (when, one) => {
    write(one, 1);
    await open(one);
    await mia.pressInMessages("End");
    await isAtNewest(one);
    const night = telegram.line.breakDown();
    const news = write(one, 150);
    const [first = ""] = news;
    const isInTunnel = when === "in the tunnel";
    const own = `w${++written}.`;
    if (isInTunnel) await mia.send(own);
    night.end();
    if (!isInTunnel) await mia.send(own);
    await expect.poll(() => newestIn(one).text).toBe(own);
    if (isInTunnel) await isInView(first, one.name);
    else await expect.poll(async () => (await eye.inView()).some((text) => news.includes(text))).toBe(true);
    await mia.readTo("up", first, /w\d+\./);
    const seen = await mia.readTo("down", own, /w\d+\./);
    expect(seen.slice(seen.indexOf(first))).toEqual([...news, own]);
  });

  it.each([
    ["is loaded", friend, () => mia.scroll(-3000)],
    ["isn't loaded", bigClub, () => button("Big club 5").click()],
  ])("is all read at the key for the end, when the end %s", async (_, one, goUp) => {
    write(one, 1);
    await open(one);
    await goUp();
    await expect.poll(() => mia.bubble(newestIn(one).text).isVisible()).toBe(false);
    write(one, 50);
    await isListed(one);
    await mia.pressInMessages("End");
    await isAtNewest(one);
  });

  it("still counts before a message that the search led to, also when somebody writes then", async () => {
    await open(bigClub);
    const texts = write(friend, 200);
    await isListed(friend);
    await mia.find(texts.at(-1)!, "Bob Bauer");
    await isInView(texts.at(-1)!, "found");
    await expect.poll(() => eye.seen()).toContain(texts.at(-1));
    const unread = unreadIn(friend);
    const more = write(friend, 20);
    await isListed(friend);
    await isInView(more[0]!, "new");
    await expect.poll(() => eye.seen()).toContain(more[0]);
    expect(unreadIn(friend)).toEqual([...unread, ...more]);
  });
});
