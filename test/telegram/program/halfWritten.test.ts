/*
 * Leaves something half written or unsent and then changes the chat beneath it: a group gets a
 * successor, a secret chat is closed, a topic is deleted, a member is removed. The words have to
 * turn up where they can still be used: in the field, in a poll's form, as text to copy or as a
 * refused message to try again. Some changes come while the program runs, others between its end
 * and the next start. A changed group or deleted topic isn't used by a later test.
 */
import { expect, it } from "vitest";
import { addForum } from "../world/addForum.ts";
import { addTopic } from "../world/addTopic.ts";
import { SecretChat } from "../world/SecretChat.ts";
import { describeProgram } from "./describeProgram.ts";

describeProgram("what somebody is writing when its chat changes, over the real library", (given) => {
  const { account, ana, bob, mia, others, program, telegram } = given;
  const { forum, long, short } = addForum(account, 603, [ana.id, bob.id]);
  const members = [ana.id, bob.id, account.me];
  const family = account.openChat("group", 612, { title: "Ana's family" }, members);
  const choir = account.openChat("group", 613, { title: "Ana's choir" }, members);
  const club = account.openChat("channel", 615, { title: "Ana's club", isMegagroup: true }, members);
  const band = account.openChat("group", 614, { title: "Ana's band" }, members);
  // The last test counts bubbles: this message and the one that it sends make 2.
  for (const chat of [family, choir, band, club]) account.addMessage(chat, ana.id, "First");

  // Polled, because the text may come into the field a moment after the chat is opened.
  const isWritten = (text: string) => expect.poll(() => mia.field.innerText()).toBe(text);

  it("waits in a forum, a group that another one followed and a secret chat that ended, also overnight", async () => {
    await mia.open("Town forum");
    await mia.field.pressSequentially("For everybody");
    await expect.poll(() => forum.draft).toMatchObject({ message: "For everybody" });
    await mia.open("Ana's family");
    await mia.field.pressSequentially("For the family");
    await expect.poll(() => family.draft).toMatchObject({ message: "For the family" });
    const secret = SecretChat.from(account, ana);
    // Ana's ordinary chat has a row already. The secret one has to be there as well before it is
    // opened, or the words would go to the wrong chat.
    await expect.poll(() => mia.page.getByRole("option", { name: /^Ana Lima/ }).count()).toBe(2);
    await mia.open("Ana Lima");
    await mia.field.pressSequentially("For you alone");
    // The other two drafts are awaited in the account. For this one a pause has to do.
    await mia.page.waitForTimeout(1500);
    await mia.open("Town forum");
    await isWritten("For everybody");

    await program.end();
    // Both changes fall between two runs, so the program has to find out about them when it
    // starts.
    others.manage(family, ana.id, (owner) => owner.migrate());
    secret.close();
    await program.start();
    await mia.open("Town forum");
    await isWritten("For everybody");
    await mia.open("Ana's family");
    await isWritten("For the family");
    // Showing the words isn't enough: the draft has to move to the new group in the account too.
    await expect.poll(() => family.successor!.draft).toMatchObject({ message: "For the family" });
    await mia.open("Ana Lima");
    await mia.page.getByRole("group", { name: "Unsent text" }).getByText("For you alone").waitFor();
  });

  it("goes on in the forum when its topics are deleted, elsewhere and overnight", async () => {
    const button = (name: string) => mia.page.getByRole("button", { name, exact: true }).last();
    const question = () => mia.page.getByRole("textbox", { name: "Enter a question" });
    // Ends the program with the form still open, so that the unfinished poll has to be kept for
    // the next run. The question carries the topic's name, which later tells whose poll has come.
    const begin = async (topic: string) => {
      await mia.openTopic("Town forum", topic);
      await button("More").click();
      await button("Poll").click();
      await question().fill(`${topic}?`);
      await program.end();
      await program.start();
    };
    /** The form comes by itself and covers the chat, which may never be seen. */
    const comeTo = async (unfinished: string) => {
      await mia.row("Town forum").click();
      await expect.poll(() => question().inputValue()).toBe(unfinished);
    };
    const throwAway = async () => {
      // What has just come by itself takes no keys yet.
      await mia.page.waitForTimeout(700);
      await mia.page.keyboard.press("Escape");
      await button("Discard").click();
      await question().waitFor({ state: "detached" });
    };
    // Two polls wait at once, one for each topic. Deleting the short topic while the program runs
    // brings its poll to the forum; that of the long one follows after its own topic is deleted
    // overnight.
    await begin("Short topic");
    await begin("Long topic");
    others.deleteTopic(forum, short);
    await mia.page.waitForTimeout(2000);
    await comeTo("Short topic?");
    await throwAway();

    await program.end();
    others.deleteTopic(forum, long);
    await program.start();
    await comeTo("Long topic?");
    await throwAway();
  });

  it("can be sent to the forum when its topic was deleted before it arrived", async () => {
    // A topic of its own, since the test before deleted the other two.
    const topic = addTopic(account, forum, "Brief topic", ana.id);
    await mia.openTopic("Town forum", "Brief topic");
    // The line has to break before the message is sent and recover after the topic is deleted.
    // Otherwise the message would arrive in time and there would be nothing to refuse.
    const night = telegram.line.breakDown();
    await mia.send("Too late");
    await mia.bubble("Too late").waitFor();
    await mia.page.waitForTimeout(200);
    others.deleteTopic(forum, topic);
    night.end();
    // The deleted topic was open, so the forum itself has to take its place before the message is
    // looked for.
    await mia.page.getByRole("heading", { name: "Town forum", level: 1 }).waitFor();
    await mia.pressInMessages("End");
    await mia.seeRefusal("Too late");
    await mia.choose("Too late", "Try again");
    await expect.poll(() => forum.newest?.text).toBe("Too late");
  });

  it("stays to be copied with somebody who is removed, and to be sent when they are back", async () => {
    await mia.open("Ana's club");
    await mia.field.pressSequentially("For the club");
    await expect.poll(() => club.draft).toMatchObject({ message: "For the club" });
    // Somebody who is removed can't write there, so the words leave the field for a place where
    // they can be copied. Being added again brings them back to the field.
    others.manage(club, ana.id, (owner) => owner.remove(account.me));
    await mia.page.getByRole("group", { name: "Unsent text" }).getByText("For the club").waitFor();
    others.manage(club, ana.id, (owner) => owner.add(account.me));
    await isWritten("For the club");
    // The text in the field was told to Telegram before, so a newer draft from another device may
    // replace it.
    others.writeElsewhere(club, "From the phone");
    await isWritten("From the phone");
  });

  it.each([
    { what: "at once", chat: choir },
    { what: "in the next run", chat: band },
  ])(
    "can be sent again in the group that followed the one where Telegram refused it $what",
    async ({ chat }) => {
      const isLater = chat === band;
      const refusal = { code: 400, text: "PEER_ID_INVALID" };
      // The refusal comes after 500 ms, while the group is replaced about 200 ms after the
      // sending: the answer meets a chat that already has a successor. It happens once, so trying
      // again gets through.
      account.rules.push({ method: "messages.sendMessage", waitMs: 500, times: 1, refusal });
      await mia.open(chat.info.title);
      // In the later case the request can't leave in this run. It is sent and refused in the next
      // one, when the group has long been replaced.
      const night = isLater ? telegram.line.breakDown() : undefined;
      await mia.send("I'll be late");
      await mia.bubble("I'll be late").waitFor();
      await mia.page.waitForTimeout(200);
      if (isLater) await program.end();
      others.manage(chat, ana.id, (owner) => owner.migrate());
      night?.end();
      if (isLater) {
        await program.start();
        // The rule has been used up, so the refusal has truly happened in this run before the chat
        // is opened.
        await expect.poll(() => account.rules.at(-1)!.times).toBe(0);
        await mia.open(chat.info.title);
      }
      await expect.poll(() => mia.bubbles.count()).toBe(2);
      await mia.seeRefusal("I'll be late");
      await mia.choose("I'll be late", "Try again");
      const heard = () =>
        [chat, chat.successor!].map(
          ({ messages }) => messages.filter(({ text }) => text === "I'll be late").length,
        );
      // Nothing in the old group, one message in its successor.
      await expect.poll(heard).toEqual([0, 1]);
      await mia.page.waitForTimeout(500);
      // Looked at once more after a moment, as a second copy could come late.
      expect([heard(), await mia.bubbles.count()]).toEqual([[0, 1], 2]);
    },
  );
});
