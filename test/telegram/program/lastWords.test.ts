import { expect, it } from "vitest";
import { Deferred } from "../../../src/base/Deferred.ts";
import { delay } from "../../../src/base/timing.ts";
import { Administration } from "../world/Administration.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import { describeProgram } from "./describeProgram.ts";

describeProgram("what was said last", ({ account, ana, club, mia, others, program, telegram }) => {
  const own = (chat: ServerChat) =>
    chat.messages.flatMap(({ from, action, text }) => (from === account.me && !action ? text : []));
  /** Telegram takes it up only with the answer. */
  const sendUnanswered = async (text: string) => {
    const answer = new Deferred<void>();
    account.rules.push({ method: "messages.sendMessage", times: 1, until: answer.promise });
    await mia.send(text);
    const asked = expect.objectContaining({ _: "messages.sendMessage", message: text });
    await expect.poll(() => account.asked).toContainEqual(asked);
    return answer;
  };
  /** Telegram has it, and the program doesn't know. */
  const sendUnheard = async (name: string, chat: ServerChat, text: string) => {
    await mia.open(name);
    account.rules.push({ method: "messages.sendMessage", times: 1, isUnheard: true });
    await mia.send(text);
    await expect.poll(() => own(chat)).toContain(text);
  };

  it("stays deleted when the phone did that after the program had ended", async () => {
    await sendUnheard("Ana Lima", ana, "Regretted");
    await program.end("abruptly");
    // Its library ends a little later.
    await delay(1500);
    others.remove(ana, ana.newest!);
    await program.start();
    await delay(4000);
    expect(own(ana)).not.toContain("Regretted");
  });

  it("goes when it was taken back, though the library dies before Telegram has answered", async () => {
    await sendUnheard("Big club", club, "Taken back");
    await mia.choose("Taken back", "Delete");
    await mia.page.getByRole("alertdialog").getByRole("button", { name: "Delete" }).click();
    await mia.bubble("Taken back").waitFor({ state: "detached" });
    await program.killLibrary();
    await expect.poll(() => own(club), { timeout: 10_000 }).not.toContain("Taken back");
  });

  it("is there once, found without reading all that others wrote since", async () => {
    await mia.open("Big club");
    const answer = await sendUnanswered("Last word");
    // Nothing gets to the disk any more: only the library keeps that it arrived.
    process.kill(program.pid, "SIGSTOP");
    answer.resolve();
    await mia.seeSent("Last word").finally(() => program.end("abruptly"));
    // Its library ends a little later.
    const tunnel = telegram.line.breakDown();
    for (let count = 0; count < 3000; count++) others.say(club, ana.id, `Busy ${count}`);
    const known = account.asked.length;
    await program.start();
    tunnel.end();
    await mia.open("Big club");
    await mia.send("Next word");
    await expect.poll(() => own(club)).toEqual(["Last word", "Next word"]);
    // What others wrote may come only now.
    await mia.bubble("Busy").waitFor();
    const pages = account.asked.slice(known).filter(({ _ }) => /getHistory|messages.search$/.test(_));
    expect(pages.length).toBeLessThan(15);
  });

  it("stands as not sent when a group puts its writer out, and can be sent once they are back", async () => {
    const change = (how: (by: Administration) => ReturnType<Administration["add"]>) =>
      account.tell(...how(new Administration(account, club, ana.id)));
    await mia.open("Big club");
    const refusal = { code: 400, text: "MEDIA_INVALID" };
    account.rules.push({ method: "messages.sendMessage", times: 1, refusal });
    await mia.send("Refused before");
    await mia.seeRefusal("Refused before");
    const answer = await sendUnanswered("On its way");
    change((by) => by.remove(account.me));
    await mia.page.getByText("You were removed from this group").waitFor();
    answer.resolve();
    const unsent = ["Refused before, not sent", "On its way, not sent"].map((text) =>
      expect.stringContaining(text),
    );
    await expect.poll(() => mia.texts()).toEqual(unsent);
    change((by) => by.add(account.me));
    await mia.page.getByText("Mia joined the group").waitFor();
    for (const text of ["Refused before", "On its way"]) {
      await mia.choose(text, "Try again");
      // Those below it move then.
      await mia.seeSent(text);
    }
    await expect.poll(() => own(club).slice(-2)).toEqual(["Refused before", "On its way"]);
  });

  it("is the last of several edits, though the disk has only the first when the window closes", async () => {
    await mia.open("Ana Lima");
    await mia.send("Edited");
    await mia.seeSent("Edited");
    await program.end();
    program.diskMs = 1500;
    await program.start();
    await mia.open("Ana Lima");
    const tunnel = await program.enterTunnel();
    const edit = async (text: string) => {
      await mia.choose("Edited", "Edit");
      await mia.field.fill(text);
      await mia.field.press("Enter");
      await mia.bubble(text).waitFor();
    };
    await edit("Edited once");
    await expect.poll(() => program.preferences, { interval: 20 }).toContain("Edited once");
    await edit("Edited twice");
    await program.end();
    program.diskMs = 0;
    tunnel.end();
    await program.start();
    await expect.poll(() => own(ana)).toContain("Edited twice");
  });
});
