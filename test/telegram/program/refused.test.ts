import { expect, it } from "vitest";
import { sample } from "../../../simulator/media/sample.ts";
import { describeProgram } from "./describeProgram.ts";

describeProgram("what Telegram refuses after it was sent", ({ account, ana, mia }) => {
  const refuse = () => {
    for (const method of ["messages.sendMessage", "messages.sendMultiMedia"] as const)
      account.rules.push({ method, waitMs: 700, refusal: { code: 400, text: "MEDIA_INVALID" } });
  };

  it("goes out once with a tap: an album together, with its caption", async () => {
    refuse();
    await mia.open("Ana Lima");
    const chooser = mia.page.waitForEvent("filechooser");
    await mia.page.getByRole("button", { name: "Image" }).last().click();
    const buffer = Buffer.from(await sample("photos/aurora-0.jpg").read());
    const files = ["a.jpg", "b.jpg"].map((name) => ({ name, mimeType: "image/jpeg", buffer }));
    await (await chooser).setFiles(files);
    await mia.page.getByRole("textbox", { name: "Add description..." }).fill("Two lights");
    await mia.page.getByRole("button", { name: /^Send/ }).last().click();
    await expect.poll(() => mia.bubble("Two lights").getAttribute("aria-label")).toContain("not sent");
    account.rules.length = 0;
    await mia.choose("Two lights", "Try again");
    const album = () => ana.messages.flatMap(({ albumId, text }) => (albumId ? text : []));
    await expect.poll(album).toEqual(["Two lights", ""]);
    const shown = async () => (await mia.texts()).filter((text) => text.includes("Two lights"));
    await expect.poll(shown).toEqual([expect.stringMatching(/, sent$/)]);
  });
});
