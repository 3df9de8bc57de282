import { afterAll, expect, it } from "vitest";
import { describeLibrary } from "../describeLibrary.ts";
import { smallTown } from "../smallTown.ts";
import type { Somebody } from "./Somebody.ts";
import { TelegramProgram } from "./TelegramProgram.ts";

describeLibrary("what somebody is writing, over the real library", () => {
  const { ana, others, telegram } = smallTown();
  let program: TelegramProgram;
  let mia: Somebody;

  afterAll(() => program.stop());

  const sent = () => ana.messages.filter(({ text }) => text.startsWith("Half")).map(({ text }) => text);

  it("is the same on every device, outlives a crash, and is sent once", async () => {
    program = await TelegramProgram.open(telegram);
    mia = await program.start();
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
    mia = await program.start();
    await mia.open("Ana Lima");
    await expect.poll(() => mia.field.innerText()).toBe("Half a sentence, and more of it");
    await mia.field.press("Enter");
    await program.end("abruptly");
    mia = await program.start();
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
    const reload = mia.page.waitForEvent("domcontentloaded");
    program.killLibrary();
    await reload;
    await mia.open("Ana Lima");
    night.end();
    // Goes out behind all that is left.
    await mia.send("Wait no more");
    await expect.poll(() => ana.newest?.text).toBe("Wait no more");
    const waited = ana.messages.flatMap(({ text }) => (text.startsWith("Wait") ? text : []));
    expect(waited).toEqual(["Wait 2", "Wait 3", "Wait no more"]);
  });
});
