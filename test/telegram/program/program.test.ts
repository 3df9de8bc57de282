import { expect, it } from "vitest";
import type { ServerChat } from "../world/ServerChat.ts";
import { describeProgram } from "./describeProgram.ts";

const textsOf = (chat: ServerChat, words: RegExp) =>
  chat.messages.filter(({ text }) => words.test(text)).map(({ text }) => text);

/** Each test goes on where the one before it ended, as a day does. */
describeProgram("the whole program over the real library", (given) => {
  const { mia, program, ana, bob, group, others, account, telegram } = given;
  it("sends and receives, edits and deletes", async () => {
    await mia.open("Ana Lima");
    await mia.bubble("Line 5").waitFor();
    await mia.send("Are you their?");
    await expect.poll(() => ana.newest?.text).toBe("Are you their?");
    const answer = others.say(ana, ana.id, "Allways");
    await mia.bubble("Allways").waitFor();

    others.edit(ana, answer, "Always");
    await mia.bubble("Always").waitFor();
    await mia.choose("Are you their?", "Edit");
    await mia.send("Are you there?");
    await expect.poll(() => textsOf(ana, /^Are/)).toEqual(["Are you there?"]);

    others.remove(ana, answer);
    await mia.bubble("Always").waitFor({ state: "detached" });
    others.read(ana, ana.newest!);
    await mia.bubbles.and(mia.page.getByLabel(/Are you there\?, edited, read/)).waitFor();
  });

  it("loads Telegram's own texts only once", async () => {
    await program.end();
    const { length } = account.asked;
    await program.start();
    const asked = () => account.asked.slice(length).map((query) => query._);
    await expect.poll(asked).toContain("langpack.getLanguages");
    expect(asked()).not.toContain("langpack.getLangPack");
  });

  it("shows a long chat whole, up to its first message and down to its last", async () => {
    await mia.open("Bob Bauer");
    await mia.bubble("Line 300").waitFor();
    const usual = mia.page.viewportSize()!;
    await mia.page.setViewportSize({ width: usual.width, height: 3000 });
    const all = bob.messages.map(({ text }) => text);
    expect(await mia.readTo("up", "Line 1", /Line \d+/)).toEqual(all);
    expect(await mia.readTo("down", "Line 300", /Line \d+/)).toEqual(all);
    await mia.page.setViewportSize(usual);
  });

  it("loses and doubles nothing when the line is cut, and shows what came meanwhile", async () => {
    await mia.open("Ana Lima");
    account.rules.push({ method: "messages.sendMessage", times: 1, cuts: "after" });
    await mia.send("cut one");
    await expect.poll(() => textsOf(ana, /^cut/)).toEqual(["cut one"]);
    account.rules.push({ method: "messages.sendMessage", times: 1, cuts: "before" });
    await mia.send("cut two");
    await expect.poll(() => textsOf(ana, /^cut/)).toEqual(["cut one", "cut two"]);

    const night = telegram.line.breakDown();
    await mia.send("cut three");
    others.say(ana, ana.id, "in the night");
    night.end();
    await mia.bubble("in the night").waitFor();
    await expect.poll(() => textsOf(ana, /^cut/)).toEqual(["cut one", "cut two", "cut three"]);
    await mia.seeSent("cut three");
    expect((await mia.texts()).filter((text) => text.includes("cut"))).toHaveLength(3);
  });

  it("notices in moments that a connection is dead while the user is there", async () => {
    telegram.line.goSilent();
    others.say(ana, ana.id, "over a new line");
    await mia.bubble("over a new line").waitFor();
  });

  it("follows the user's other device", async () => {
    others.say(group, ana.id, "first news");
    others.say(group, ana.id, "second news");
    await mia.row("Small group, 2 unread messages").waitFor();
    others.readElsewhere(group, group.newest!);
    await mia.row("Small group, Ana Lima: second news").waitFor();
    others.writeElsewhere(group, "begun on the phone");
    await mia.open("Small group");
    await expect.poll(() => mia.field.innerText()).toBe("begun on the phone");
    await mia.field.fill("");
  });

  it("goes on after a crash with what was being sent and written", async () => {
    await mia.open("Ana Lima");
    const night = telegram.line.breakDown();
    await mia.send("before the crash");
    await mia.field.fill("half a thou");
    await new Promise((resolve) => setTimeout(resolve, 1000));
    await program.end("abruptly");
    night.end();
    await program.start();
    await mia.open("Ana Lima");
    await expect.poll(() => textsOf(ana, /crash/)).toEqual(["before the crash"]);
    await expect.poll(() => mia.field.innerText()).toBe("half a thou");
  });
});
