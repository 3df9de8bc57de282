import { expect, it } from "vitest";
import { addForum } from "../world/addForum.ts";
import { describeProgram } from "./describeProgram.ts";

describeProgram("what was sent when the program ended, over the real library", (given) => {
  const { account, ana, bob, group, mia, others, program, telegram } = given;
  const { forum } = addForum(account, 603, [ana.id, bob.id]);

  it("arrives as often as it was said", async () => {
    await mia.open("Small group");
    const night = telegram.line.breakDown();
    for (const text of ["ok", "ok", "ok"]) await mia.send(text);
    const reload = mia.page.waitForEvent("domcontentloaded");
    program.killLibrary();
    await reload;
    night.end();
    await mia.open("Small group");
    await mia.send("That is all");
    await expect.poll(() => group.newest?.text).toBe("That is all");
    expect(group.messages.slice(-4).map(({ text }) => text)).toEqual(["ok", "ok", "ok", "That is all"]);
  });

  it("isn't sent again when it had arrived, and was put right on the phone", async () => {
    await mia.open("Ana Lima");
    // Nobody here hears that Telegram has it.
    account.rules.push({ method: "messages.sendMessage", times: 1, cuts: "after" });
    await mia.send("At fife");
    await expect.poll(() => ana.newest?.text).toBe("At fife");
    await program.end("abruptly");
    others.edit(ana, ana.newest!, "At five");
    await program.start();
    await mia.open("Ana Lima");
    await mia.bubble("At five").waitFor();
    await mia.send("See you");
    await expect.poll(() => ana.newest?.text).toBe("See you");
    expect(ana.messages.slice(-2).map(({ text }) => text)).toEqual(["At five", "See you"]);
  });

  it("leaves a message as it was edited on the phone since, and keeps the older text", async () => {
    await mia.open("Bob Bauer");
    await mia.send("At noon");
    await expect.poll(() => bob.newest?.text).toBe("At noon");
    const night = telegram.line.breakDown();
    await mia.choose("At noon", "Edit");
    await mia.send("At one");
    await mia.bubble("At one").waitFor();
    await program.end();
    await new Promise((resolve) => setTimeout(resolve, 1000));
    others.edit(bob, bob.newest!, "At two");
    night.end();
    await program.start();
    await mia.open("Bob Bauer");
    await mia.bubble("At two").waitFor();
    await expect.poll(() => mia.field.innerText()).toBe("At one");
    expect(bob.newest?.text).toBe("At two");
  });

  it("arrives once in a forum's general topic, beside what is to be sent there later", async () => {
    await mia.open("Town forum");
    await mia.page.getByRole("button", { name: "Topics", exact: true }).click();
    await mia.page.getByRole("main").getByRole("option", { name: "General" }).click();
    await mia.bubble("General 4").waitFor();
    await mia.field.fill("Tomorrow");
    await mia.page.getByRole("button", { name: "Schedule message" }).click();
    await mia.page.getByRole("button", { name: "Schedule", exact: true }).click();
    await expect.poll(() => forum.scheduled.length).toBe(1);
    const night = telegram.line.breakDown();
    await mia.send("Without a line");
    await mia.bubble("Without a line").waitFor();
    await program.end();
    night.end();
    await program.start();
    await mia.open("Town forum");
    await mia.send("With a line");
    await expect.poll(() => forum.newest?.text).toBe("With a line");
    expect(forum.messages.slice(-2).map(({ text }) => text)).toEqual(["Without a line", "With a line"]);
    expect(forum.scheduled.map(({ text }) => text)).toEqual(["Tomorrow"]);
  });
});
