/*
 * Reads chats with Ghost Mode on and compares two counts: what the rows of the list show as
 * unread, and what is unread for Telegram. Reading has to lower the first and leave the second
 * alone, also over a restart. The tests share one program and depend on their order, since each
 * flips the switch once: it is on after the first, off after the second, on again in the third,
 * and the last one begins with it on and turns it off.
 */
import { expect, it } from "vitest";
import { closeSettings, openSettings } from "../../outcomes/openSettings.ts";
import { addForum } from "../world/addForum.ts";
import { describeProgram } from "./describeProgram.ts";

describeProgram("ghost mode over the real library", (given) => {
  const { mia, program, account, others, ana, bob, club, news } = given;
  const { forum, long, short } = addForum(account, 603, [ana.id, bob.id]);
  // This reaction and the mention below are for the last test: seeing them again is a reason to
  // ask Telegram for news.
  news.newest!.reactions.set(ana.id, ["👍"]);
  const mention = club.messages.at(100)!;
  mention.mentionsMe = true;
  const switchGhost = async () => {
    await openSettings(mia, "Features");
    await mia.page.getByRole("switch", { name: "Ghost Mode" }).click();
    const question = mia.page.getByRole("alertdialog");
    // The same click turns the mode on or off, and isVisible doesn't wait, so the question is
    // answered if it is there and passed over if not.
    if (await question.isVisible()) await question.getByRole("button", { name: "Enable Ghost Mode" }).click();
    await closeSettings(mia);
  };
  // "Town forum, 2 unread messages" gives 2, and a label without a number gives 0.
  const count = async (row: string) =>
    Number(/(\d+) unread/.exec((await mia.row(row).getAttribute("aria-label"))!)?.[1] ?? 0);
  const unread = () => Promise.all(["Ana Lima", "Big club", "Town forum"].map(count));
  // Four numbers against the three of `unread`, because the forum's topics are counted one by one:
  // `slice(2)` is the forum.
  const unreadForTelegram = () =>
    [
      account.unreadIn(ana),
      account.unreadIn(club),
      account.unreadIn(forum, long),
      account.unreadIn(forum, short),
    ].map(({ length }) => length);

  it("remembers what was read over a restart, and what is new since", async () => {
    for (let number = 1; number <= 3; number++) others.say(ana, ana.id, `Hello ${number}`);
    for (let number = 1; number <= 60; number++) others.say(club, bob.id, `Gossip ${number}`);
    others.say(forum, ana.id, "Short 2", { thread: forum.threadOf(short.id) });
    // The long topic's count, taken before anything is read. It has to be the same at the end.
    const [, , before] = unreadForTelegram();
    await switchGhost();
    await mia.open("Ana Lima");
    await expect.poll(() => count("Ana Lima")).toBe(0);
    await mia.open("Big club");
    // Some of the 60 have to stay unread, so that the restart can show that a count is kept and
    // not just cleared.
    await expect.poll(() => count("Big club")).toBeLessThan(60);
    await mia.openTopic("Town forum", "Long topic");
    await mia.pressInMessages("End");
    await mia.bubble("Long 80").waitFor();
    await mia.openTopic("Town forum", "Short topic");
    await mia.bubble("Short 2").waitFor();
    // It is read once it has stood there for a moment.
    await expect.poll(() => count("Town forum")).toBe(0);
    await mia.open("Ana Lima");
    await mia.page.waitForTimeout(1000);
    const seen = await unread();
    expect(seen[1]).toBeGreaterThan(0);

    await program.end();
    others.say(ana, ana.id, "Are you there?");
    await program.start();
    // Ana's three greetings were read and one message came while the program was down, so her row
    // says 1. Telegram heard of no reading and counts 3 + 1 = 4, beside all 60 in the club and the
    // one in the short topic.
    await expect.poll(unread).toEqual([1, seen[1], seen[2]]);
    await mia.openTopic("Town forum", "Long topic");
    expect(await mia.page.getByText("New messages below").count()).toBe(0);
    expect(unreadForTelegram()).toEqual([4, 60, before, 1]);
  });

  it("is over for a chat or topic once its reader is back there without", async () => {
    const [, left] = await unread();
    await switchGhost();
    // Turning the mode off must not tell of the past by itself: with another chat open for a
    // second, Ana's 4 are still unread for Telegram. Opening her own chat brings them to 0.
    await mia.open("Bob Bauer");
    await mia.page.waitForTimeout(1000);
    expect(unreadForTelegram()[0]).toBe(4);
    await mia.open("Ana Lima");
    await expect.poll(() => unreadForTelegram()[0]).toBe(0);
    await mia.open("Big club");
    // Telegram catches up at least to what the row had left. It may be less, as opening the club
    // can show more of it.
    await expect.poll(() => unreadForTelegram()[1]).toBeLessThanOrEqual(left!);
    await mia.open("Town forum");
    await expect.poll(() => unreadForTelegram().slice(2)).toEqual([0, 0]);
  });

  it("keeps to itself that a forum was marked as read, with all its topics", async () => {
    await mia.open("Ana Lima");
    await switchGhost();
    // The second time its topics weren't looked at since the start.
    for (const drink of ["Tea", "Milk"]) {
      for (const topic of [long, short])
        others.say(forum, ana.id, drink, { thread: forum.threadOf(topic.id) });
      // One message in either topic makes 2. The second round sees 2 again and not 4, because the
      // mark from the first has outlived the restart.
      await mia.row("Town forum, 2 unread messages").click({ button: "right" });
      await mia.page.getByRole("menuitem", { name: "Mark as read" }).click();
      await expect.poll(() => count("Town forum")).toBe(0);
      await program.end();
      await program.start();
    }
    await mia.open("Town forum");
    await mia.page.getByRole("button", { name: "Topics", exact: true }).click();
    const topics = mia.page.getByRole("main").getByRole("option", { name: /(Long|Short) topic/ });
    const labels = () => topics.evaluateAll((rows) => rows.map(({ ariaLabel }) => ariaLabel).join());
    await expect.poll(labels).toMatch(/Milk.*Milk/);
    await expect.poll(labels).not.toMatch(/unread/);
    await expect.poll(() => count("Town forum")).toBe(0);
    // Two drinks in either topic, none of them read as far as Telegram knows.
    expect(unreadForTelegram().slice(2)).toEqual([2, 2]);
  });

  it("keeps to itself what was read before and is seen again, which otherwise brings its news", async () => {
    const post = news.newest!;
    const asked = /^(channels\.readMessageContents|messages\.getMessages(Reactions|Views))$/;
    const look = async () => {
      // What was asked before this look is cut off, so that one look doesn't answer for another.
      const known = account.asked.length;
      await mia.open("News");
      await mia.bubble(post.text).waitFor();
      await mia.find(mention.text, "Big club");
      await mia.bubble(mention.text).waitFor();
      await mia.page.waitForTimeout(2000);
      return account.asked.slice(known).filter(({ _ }) => asked.test(_));
    };
    expect(await look()).toEqual([]);
    // Nobody tells the program of it.
    post.reactions.set(bob.id, ["👍"]);
    expect(await look()).toEqual([]);
    await switchGhost();
    expect(await look()).not.toEqual([]);
    expect(mention.isOpened).toBe(true);
    await mia.open("News");
    // Ana's reaction and Bob's make 2. His was set without an update, so the number shows that the
    // program asked.
    await expect.poll(() => mia.bubble(post.text).innerText()).toMatch(/👍\s*2/);
  });
});
