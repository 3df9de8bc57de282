import { afterAll, expect, it } from "vitest";
import { describeLibrary } from "../describeLibrary.ts";
import { smallTown } from "../smallTown.ts";
import { TelegramProgram } from "./TelegramProgram.ts";

describeLibrary("what somebody is writing, over the real library", () => {
  const { ana, others, telegram } = smallTown();
  let program: TelegramProgram;

  afterAll(() => program.stop());

  const sent = () => ana.messages.filter(({ text }) => text.startsWith("Half")).map(({ text }) => text);

  it("is the same on every device, outlives a crash, and is sent once", async () => {
    program = await TelegramProgram.open(telegram);
    let mia = await program.start();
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
});
