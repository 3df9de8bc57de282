import { expect, it } from "vitest";
import { Deferred } from "../../../src/base/Deferred.ts";
import { addForum } from "../world/addForum.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import { generalTopic } from "../world/ServerTopic.ts";
import { describeProgram } from "./describeProgram.ts";

describeProgram("what is sent while lines and programs end, over the real library", (given) => {
  const { mia, program, telegram, account, others, ana, bob, group } = given;
  const { forum } = addForum(account, 603, [ana.id, bob.id]);
  const cleo = account.addPerson({ id: 1003, firstName: "Cleo" });
  for (let number = 1; number <= 3000; number++)
    account.addMessage(cleo, number % 2 ? cleo.id : account.me, `Letter ${number}.`);
  cleo.readInbox = cleo.newest!.id;
  account.addMessage(account.savedMessages, account.me, "Note");

  const own = ({ messages, scheduled }: ServerChat) =>
    [...messages, ...scheduled].filter(({ from, action }) => from === account.me && !action);
  /** Goes out behind all that is under way, and tells what the chat has of the user then. */
  const sendLast = async (chat: ServerChat, text: string) => {
    await mia.send(text);
    await expect.poll(() => chat.newest?.text).toBe(text);
    return own(chat).map((message) => message.text);
  };
  const edit = async (before: string, after: string) => {
    await mia.choose(before, "Edit");
    await mia.send(after);
    await mia.bubble(after).waitFor();
  };

  it("stands there once when its chat is opened again before the line is back", async () => {
    const drawn = mia.bubbles.filter({ hasText: "In a tunnel" });
    await mia.open("Ana Lima");
    const tunnel = await program.enterTunnel();
    await mia.send("In a tunnel");
    await drawn.waitFor();
    await mia.page.reload();
    await mia.open("Ana Lima");
    await drawn.first().waitFor();
    await mia.page.waitForTimeout(1000);
    expect(await drawn.count()).toBe(1);
    tunnel.end();
    expect(await sendLast(ana, "Outside")).toEqual(["In a tunnel", "Outside"]);
    expect(await drawn.count()).toBe(1);
  });

  it("arrives as often as it was said, though the library dies before Telegram answers", async () => {
    const said: string[] = [];
    // Each time its disk has something else of what it was asked.
    for (const last of ["First", "Second", "Third"]) {
      await mia.open("Small group");
      const death = new Deferred<void>();
      account.rules.push({ method: "messages.sendMessage", until: death.promise });
      for (let count = 0; count < 3; count++) await mia.send("ok");
      const reload = program.killLibrary();
      account.rules.length = 0;
      // Telegram takes it in before the next library asks for news: else that one would send it in vain for half a minute.
      death.resolve();
      await reload;
      await mia.open("Small group");
      said.push("ok", "ok", "ok", last);
      expect(await sendLast(group, last)).toEqual(said);
    }
  });

  it("stays as it was changed on the phone later, and the older text waits to be finished", async () => {
    await mia.open("Bob Bauer");
    await mia.send("Meet at six");
    await mia.seeSent("Meet at six");
    const message = bob.newest!;
    const tunnel = await program.enterTunnel();
    await edit("Meet at six", "Meet at seven");
    // Telegram counts seconds.
    await mia.page.waitForTimeout(1500);
    others.edit(bob, message, "Meet at eight");
    tunnel.end();
    await sendLast(bob, "See you");
    expect(message.text).toBe("Meet at eight");
    await mia.choose("Meet at eight", "Edit");
    await expect.poll(() => mia.field.innerText()).toBe("Meet at seven");
  });

  it("is edited by the next run, which doesn't load a long chat for it", async () => {
    await mia.open("Cleo");
    for (const text of ["Letter 2998.", "Letter 3000."]) await mia.bubble(text).waitFor();
    const tunnel = await program.enterTunnel();
    await edit("Letter 3000.", "Last letter");
    await edit("Letter 2998.", "Last letter but one");
    await program.end();
    tunnel.end();
    const known = account.asked.length;
    await program.start();
    const texts = () => cleo.messages.slice(-3).map(({ text }) => text);
    await expect.poll(texts).toEqual(["Last letter but one", "Letter 2999.", "Last letter"]);
    const pages = account.asked.slice(known).filter(({ _ }) => _ === "messages.getHistory");
    expect(pages.length).toBeLessThan(5);
  });

  it("is in General once, also when something is scheduled there and the next run sends it", async () => {
    await mia.openTopic("Town forum", "General");
    await mia.field.fill("Tomorrow");
    await mia.page.getByRole("button", { name: "Schedule message" }).last().click();
    await mia.page.getByRole("button", { name: "Schedule", exact: true }).click();
    await expect.poll(() => forum.scheduled.length).toBe(1);
    const tunnel = await program.enterTunnel();
    await mia.send("Now");
    await mia.bubble("Now").waitFor();
    await program.end();
    tunnel.end();
    await program.start();
    await mia.openTopic("Town forum", "General");
    expect(await sendLast(forum, "Later")).toEqual(["Now", "Later", "Tomorrow"]);
    expect(own(forum).every((message) => forum.topicOf(message) === generalTopic)).toBe(true);
    for (const [text, count] of [
      ["Now", 1],
      ["Tomorrow", 0],
    ] as const)
      expect(await mia.bubbles.filter({ hasText: text }).count()).toBe(count);
  });

  it("is scheduled in a topic once, though the page is loaded anew on its way", async () => {
    await mia.openTopic("Town forum", "Short topic");
    telegram.line.goSilent();
    await mia.field.fill("Next week");
    await mia.page.getByRole("button", { name: "Schedule message" }).last().click();
    await mia.page.getByRole("button", { name: "Schedule", exact: true }).click();
    await mia.page.waitForTimeout(200);
    await mia.page.reload();
    await mia.comeIn();
    await mia.openTopic("Town forum", "Short topic");
    expect(await sendLast(forum, "Today")).toContain("Today");
    expect(forum.scheduled.filter(({ text }) => text === "Next week").length).toBe(1);
  });

  it("is called off, though Telegram takes it in while its user is asked", async () => {
    const press = (name: string) => mia.page.getByRole("button", { name, exact: true }).last().click();
    await mia.open("Ana Lima");
    const tunnel = await program.enterTunnel();
    await mia.field.fill("Never mind");
    for (const name of ["Schedule message", "Schedule", "Chat Info", "Scheduled messages", "Cancel"])
      await press(name);
    tunnel.end();
    await expect.poll(() => ana.scheduled.length).toBe(1);
    await mia.page.waitForTimeout(1000);
    await press("Delete");
    await expect.poll(() => ana.scheduled.length).toBe(0);
    await mia.page.keyboard.press("Escape");
  });

  it("arrives though the disk lost the library's database while it waited for a line", async () => {
    const tunnel = await program.enterTunnel();
    for (const name of ["Ana Lima", "Small group"]) {
      await mia.open(name);
      await mia.send("Before the damage");
      await mia.bubble("Before the damage").waitFor();
    }
    await program.end();
    program.damageDatabase();
    tunnel.end();
    await program.start();
    const newest = () => [ana, group].map((chat) => chat.newest?.text);
    await expect.poll(newest).toEqual(["Before the damage", "Before the damage"]);
  });

  it("is saved once, though the library dies before it hears of that and then sends it in vain", async () => {
    await mia.open("Bob Bauer");
    account.rules.push({ method: "messages.forwardMessages", isUnheard: true });
    await mia.choose("See you", "Save to Saved Messages");
    // Until the library has written down what it was asked.
    await mia.page.waitForTimeout(2000);
    const saved = mia.bubbles.filter({ hasText: "See you" });
    const sendings = () => account.asked.filter(({ _ }) => _ === "messages.forwardMessages").length;
    // It shows what it sends once more only after another restart.
    for (const copies of [1, 2]) {
      const before = sendings();
      await program.killLibrary();
      account.rules.length = 0;
      await mia.open("Saved Messages");
      await expect.poll(() => saved.count()).toBe(copies);
      await expect.poll(sendings).toBeGreaterThan(before);
    }
    // After half a minute it gives up.
    await expect.poll(() => saved.count(), { timeout: 50_000 }).toBe(1);
    expect(account.savedMessages.messages.map(({ text }) => text)).toEqual(["Note", "See you"]);
  });
});
