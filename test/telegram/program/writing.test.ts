import { expect, it } from "vitest";
import { addForum } from "../world/addForum.ts";
import { describeProgram } from "./describeProgram.ts";

describeProgram("what somebody is writing, over the real library", (given) => {
  const { account, ana, bob, club, mia, others, program, telegram } = given;
  const { short } = addForum(account, 603, [ana.id, bob.id]);
  const sent = () => ana.messages.filter(({ text }) => text.startsWith("Half")).map(({ text }) => text);

  it("is the same on every device, outlives a crash, and is sent once", async () => {
    await mia.open("Ana Lima");
    await mia.field.pressSequentially("Half a sen");
    await expect.poll(() => ana.draft).toMatchObject({ message: "Half a sen" });
    others.writeElsewhere(ana, "Half a sentence");
    await expect.poll(() => mia.field.innerText()).toBe("Half a sentence");
    await mia.field.press("Control+End");
    await mia.field.pressSequentially(", and more");
    await expect.poll(() => ana.draft).toMatchObject({ message: "Half a sentence, and more" });

    await mia.field.pressSequentially(" of it");
    await mia.page.waitForTimeout(1000);
    await program.end("abruptly");
    await program.start();
    await mia.open("Ana Lima");
    await expect.poll(() => mia.field.innerText()).toBe("Half a sentence, and more of it");
    await mia.field.press("Enter");
    await program.end("abruptly");
    await program.start();
    await expect.poll(sent).toEqual(["Half a sentence, and more of it"]);
    await mia.open("Ana Lima");
    await mia.bubble("and more of it").waitFor();
    await expect.poll(() => ana.draft).toBeUndefined();
    expect((await mia.field.innerText()).trim()).toBe("");
  });

  it("is sent once after a crash, also behind something that was taken back", async () => {
    const night = telegram.line.breakDown();
    for (const text of ["Wait 1", "Wait 2", "Wait 3"]) await mia.send(text);
    await mia.choose("Wait 1", "Delete");
    await mia.page.getByRole("alertdialog").getByRole("button", { name: "Delete" }).click();
    await mia.bubble("Wait 1").waitFor({ state: "detached" });
    await program.killLibrary();
    await mia.open("Ana Lima");
    night.end();
    // Goes out behind all that is left.
    await mia.send("Wait no more");
    await expect.poll(() => ana.newest?.text).toBe("Wait no more");
    const waited = ana.messages.flatMap(({ text }) => (text.startsWith("Wait") ? text : []));
    expect(waited).toEqual(["Wait 2", "Wait 3", "Wait no more"]);
  });

  it("isn't lost in a topic when the program ends without a connection", async () => {
    await mia.openTopic("Town forum", "Short topic");
    await mia.field.pressSequentially("Half");
    await expect.poll(() => short.draft).toMatchObject({ message: "Half" });
    const night = telegram.line.breakDown();
    await mia.field.pressSequentially(" a thought");
    await mia.page.waitForTimeout(1500);
    await program.end();
    night.end();
    await program.start();
    await mia.openTopic("Town forum", "Short topic");
    await expect.poll(() => mia.field.innerText()).toBe("Half a thought");
    await expect.poll(() => short.draft).toMatchObject({ message: "Half a thought" });
  });

  it.each([
    { what: "under its writer's hands", isRestarted: false },
    { what: "when the program began again meanwhile", isRestarted: true },
  ])("stays in a large group whose messages were missed, $what", async ({ isRestarted }) => {
    const text = `Half a thought ${isRestarted}`;
    await mia.open("Big club");
    const night = await program.enterTunnel();
    await mia.field.press("Control+a");
    await mia.field.pressSequentially(text);
    await mia.page.waitForTimeout(1500);
    if (isRestarted) {
      await program.end();
      await program.start();
      await mia.open("Big club");
    }
    for (let count = 0; count < 300; count++) others.say(club, ana.id, `Busy ${count}`);
    account.rules.push({ method: "messages.saveDraft", times: 1, waitMs: 1500 });
    night.end();
    await expect.poll(() => club.draft).toMatchObject({ message: text });
    await mia.page.waitForTimeout(2000);
    expect(await mia.field.innerText()).toBe(text);
    await program.end();
    await program.start();
    await mia.open("Big club");
    await expect.poll(() => mia.field.innerText()).toBe(text);
    expect(club.draft).toMatchObject({ message: text });
  });
});
