import { expect, it } from "vitest";
import { addForum } from "../world/addForum.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import { describeProgram } from "./describeProgram.ts";

describeProgram("what is unread, over the real library", (given) => {
  const { mia, program, account, others, club, news, telegram, ana, bob } = given;
  const cleo = account.addPerson({ id: 1003, firstName: "Cleo", isContact: true });
  const { forum, long, short } = addForum(account, 603, [ana.id, bob.id]);

  for (let number = 1; number <= 80; number++) account.addMessage(cleo, cleo.id, `Hello ${number}.`);
  club.readInbox = club.messages[159]!.id;
  club.messages[4]!.isPinned = true;
  news.readInbox = news.messages[9]!.id;

  /** The list and Telegram agree on how much is left. */
  const agrees = async (name: string, chat: ServerChat) => {
    const left = () => account.unreadIn(chat).length;
    const label = () => mia.row(name).getAttribute("aria-label");
    await expect.poll(async () => (await label())?.includes(`, ${left()} unread`)).toBe(true);
    return left();
  };

  /** How much the list has unread of a chat. */
  const count = async (name: string) =>
    Number(/(\d+) unread/.exec((await mia.row(name).getAttribute("aria-label"))!)?.[1]);

  /** Scrolls the open chat until less of it is unread. */
  const readOn = async (name: string) => {
    const before = await count(name);
    const scrolled = () => mia.scroll(100).then(() => count(name));
    await expect.poll(scrolled).toBeLessThan(before);
    return count(name);
  };

  it("begins at the first message of a chat that was never read, and only what was on screen is read", async () => {
    await mia.open("Cleo");
    await mia.bubble("Hello 1.").waitFor();
    await expect.poll(() => cleo.readInbox).toBeGreaterThan(0);
    expect(await agrees("Cleo", cleo)).toBeGreaterThan(50);
  });

  it("leads from an old message on to the first unread one", async () => {
    const { page } = mia;
    await mia.open("Big club");
    await mia.bubble("Big club 161").waitFor();
    await expect.poll(() => club.readInbox).toBeGreaterThan(161);
    await page.getByRole("button", { name: "Big club 5" }).click();
    await mia.bubble("Big club 6").waitFor();
    const next = club.readInbox + 1;
    await page.getByRole("button", { name: /new messages$/ }).click();
    await mia.bubble(`Big club ${next}`).waitFor();
    expect(await agrees("Big club", club)).toBeGreaterThan(5);
  });

  it.each([
    ["the line is there again", async () => {}],
    [
      "the program was killed",
      async () => {
        await program.end("abruptly");
        // Telegram says how far the chat was read before it hears of this.
        account.rules.push({ method: "channels.readHistory", times: 1, waitMs: 1000 });
        await program.start();
      },
    ],
  ])("what was read in a tunnel stays read when much was missed and %s", async (_, happen) => {
    await mia.open("News");
    await readOn("News");
    const tunnel = telegram.line.breakDown();
    const left = await readOn("News");
    const missed = 150;
    for (let number = 0; number < missed; number++) others.say(news, -news.id, `Missed ${number}`);
    await happen();
    tunnel.end();
    const unread = () => account.unreadIn(news).length;
    await expect.poll(async () => unread() <= left + missed && unread() === (await count("News"))).toBe(true);
  });

  it("what was read of a topic in a tunnel stays read though the program ended there", async () => {
    // The line breaks before Telegram has said that these were all.
    account.rules.push({ method: "messages.getForumTopics", times: 2, waitMs: 1000 });
    await mia.openTopic("Town forum", "Long topic");
    await mia.bubble("Long 62").waitFor();
    const tunnel = await program.enterTunnel();
    const left = await readOn("Town forum");
    await mia.open("Ana Lima");
    await program.end();
    expect(account.unreadIn(forum, long).length).toBeGreaterThan(left);
    tunnel.end();
    await program.start();
    await expect.poll(() => account.unreadIn(forum, long).length).toBeLessThanOrEqual(left);
  });

  it("what was missed in one topic is still unread for the forum when the user writes in another at once", async () => {
    for (const topic of forum.topics.values()) topic.readInbox = forum.newest!.id;
    forum.readInbox = forum.newest!.id;
    await program.end();
    await program.start();
    await mia.openTopic("Town forum", "Short topic");
    await mia.send("Good evening");
    await expect.poll(() => forum.readInbox).toBe(forum.newest!.id);
    const tunnel = telegram.line.breakDown();
    const write = (topic: number, from: number, count: number) => {
      for (let number = 0; number < count; number++)
        others.say(forum, from, `Night ${number}`, { thread: forum.threadOf(topic) });
    };
    write(long.id, ana.id, 150);
    // The newest ones are told first.
    write(short.id, account.me, 12);
    account.rules.push({ method: "messages.getForumTopics", times: 2, waitMs: 1000 });
    const last = forum.newest!.id;
    tunnel.end();
    await mia.send("Good morning");
    await expect.poll(() => short.readInbox).toBeGreaterThanOrEqual(last);
    await mia.page.waitForTimeout(2000);
    expect(account.unreadIn(forum).length).toBe(150);
  });

  it("what was missed in a forum is still unread when the user wrote there without a line", async () => {
    const readAll = async () => {
      for (const topic of forum.topics.values()) topic.readInbox = forum.newest!.id;
      others.readElsewhere(forum, forum.newest!);
      await mia.page.waitForTimeout(1000);
    };
    await readAll();
    await program.end();
    await program.start();
    await mia.open("Town forum");
    for (const missed of [20, 150]) {
      const tunnel = await program.enterTunnel();
      for (let number = 1; number <= missed; number++)
        others.say(forum, ana.id, `Evening ${number}`, { thread: forum.threadOf(long.id) });
      account.rules.push({ method: "messages.getForumTopics", times: 2, waitMs: 1000 });
      const text = `Back after ${missed}`;
      await mia.send(text);
      tunnel.end();
      await expect.poll(() => forum.newest!.text).toBe(text);
      await mia.page.waitForTimeout(3000);
      expect(account.unreadIn(forum).length).toBe(missed);
      await readAll();
    }
  });

  it("what nobody read stays unread though its group puts the user out, takes them in and goes on for long", async () => {
    const { length } = account.unreadIn(club);
    others.manage(club, ana.id, (founder) => founder.remove(account.me));
    await expect.poll(() => mia.row("Big club").count()).toBe(0);
    others.manage(club, ana.id, (founder) => founder.add(account.me));
    await mia.row("Big club").waitFor();
    const tunnel = await program.enterTunnel();
    for (let number = 0; number < 150; number++) others.say(club, ana.id, `Gossip ${number}`);
    tunnel.end();
    await expect.poll(() => count("Big club")).toBe(length + 151);
    await mia.page.waitForTimeout(1000);
    expect(account.unreadIn(club).length).toBe(length + 151);
  });
});

describeProgram("a forum as a whole, over the real library", (given) => {
  const { mia, program, account, others, ana, bob } = given;
  const { forum, long, short } = addForum(account, 603, [ana.id, bob.id]);
  for (let number = 0; number < 150; number++)
    account.addMessage(forum, bob.id, "Bread", { thread: forum.threadOf(short.id) });
  for (const topic of [forum, ...forum.topics.values()]) topic.readInbox = forum.newest!.id;

  const readAtPhone = async () => {
    const unread = () => mia.row("Town forum").getAttribute("aria-label");
    await mia.open("Ana Lima");
    await mia.turnTo(false);
    others.say(forum, ana.id, "Jam", { thread: forum.threadOf(long.id) });
    await expect.poll(unread).toMatch(/, 1 unread/);
    await expect.poll(() => account.asked.some(({ _ }) => _ === "channels.getMessages")).toBe(true);
    const peer = { _: "inputPeerChannel", channel_id: forum.id, access_hash: 0 } as const;
    const read = { msg_id: long.id, read_max_id: forum.newest!.id };
    await account.doElsewhere({ _: "messages.readDiscussion", peer, ...read });
    await expect.poll(unread).not.toMatch(/unread/);
    await mia.turnTo(true);
  };

  it("has nothing unread once its user was told of it and read it on another device", async () => {
    await mia.page.addInitScript(() => {
      class Notification {
        static readonly permission = "granted";
        static readonly requestPermission = async () => "granted";
        close() {}
      }
      Object.assign(window, { Notification });
    });
    await mia.page.reload();
    await mia.comeIn();
    await readAtPhone();
  });

  it("has what is new below what was read in its topics", async () => {
    const write = (text: string, topic: number) =>
      others.say(forum, ana.id, text, { thread: forum.threadOf(topic) });
    // The way to the topic leads through the forum as a whole.
    await mia.openTopic("Town forum", "Short topic");
    for (const number of [1, 2, 3]) write(`Tea ${number}`, short.id);
    write("Cake", long.id);
    await expect.poll(() => short.readInbox).toBe(forum.newest!.id - 1);
    await mia.open("Ana Lima");
    await mia.open("Town forum");
    const shown = () => mia.page.locator("main:not([data-covered])").last().innerText();
    await expect.poll(shown).toMatch(/New messages below((?!Tea).)*Cake/s);
  });

  it("has nothing unread of an old topic once that was read on another device", readAtPhone);

  it("takes its topics along when it is marked as read in a tunnel, but not what came since", async () => {
    const write = (text: string, topic: number) =>
      others.say(forum, ana.id, text, { thread: forum.threadOf(topic) });
    const unread = () => [long, short].map((topic) => account.unreadIn(forum, topic).length);
    for (const topic of [long, short]) for (let number = 1; number <= 12; number++) write("Honey", topic.id);
    await mia.row("Town forum, 24 unread messages").waitFor();
    const tunnel = await program.enterTunnel();
    await mia.row("Town forum, 24 unread messages").click({ button: "right" });
    await mia.page.getByRole("menuitem", { name: "Mark as read" }).click();
    await expect.poll(() => mia.row("Town forum").getAttribute("aria-label")).not.toMatch(/unread/);
    write("Wax", long.id);
    await program.end();
    tunnel.end();
    await program.start();
    await expect.poll(unread).toEqual([1, 0]);
  });
});

describeProgram("a forum that was read by topics elsewhere", ({ mia, account, others, ana, bob }) => {
  const { forum, long, short } = addForum(account, 603, [ana.id, bob.id]);
  const write = (text: string, topic: number) =>
    others.say(forum, ana.id, text, { thread: forum.threadOf(topic) });
  for (let number = 1; number <= 300; number++) write(`Tea ${number}`, long.id);
  long.readInbox = forum.newest!.id;
  write("Cake", short.id);
  for (let number = 301; number <= 340; number++) write(`Tea ${number}`, long.id);

  it("leads to what is new at once, however much of it was read before that", async () => {
    await mia.open("Town forum");
    await mia.page.getByRole("button", { name: "41 new messages" }).click();
    await mia.bubble("Cake").waitFor();
  });
});
