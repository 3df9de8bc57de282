import { expect, it } from "vitest";
import { sample } from "../../../simulator/media/sample.ts";
import { addForum } from "../world/addForum.ts";
import { describeProgram } from "./describeProgram.ts";

describeProgram("what Telegram refuses after it was sent", ({ account, ana, bob, mia }) => {
  addForum(account, 603, [ana.id, bob.id]);
  const refuse = () => {
    for (const method of ["messages.sendMessage", "messages.sendMultiMedia"] as const)
      account.rules.push({ method, waitMs: 700, refusal: { code: 400, text: "MEDIA_INVALID" } });
  };
  const toast = () => mia.page.getByText(/^Not sent to /);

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
    await mia.seeRefusal("Two lights");
    account.rules.length = 0;
    await mia.choose("Two lights", "Try again");
    const album = () => ana.messages.flatMap(({ albumId, text }) => (albumId ? text : []));
    await expect.poll(album).toEqual(["Two lights", ""]);
    const shown = async () => (await mia.texts()).filter((text) => text.includes("Two lights"));
    await expect.poll(shown).toEqual([expect.stringMatching(/, sent$/)]);
  });

  it("is told once who has left the chat, and the list shows it", async () => {
    refuse();
    await mia.send("Seen");
    await mia.seeRefusal("Seen");
    await mia.page.waitForTimeout(2000);
    expect(await toast().count()).toBe(0);
    for (const text of ["One", "Two", "Three"]) await mia.send(text);
    await mia.open("Bob Bauer");
    await toast().waitFor();
    expect(await toast().allInnerTexts()).toEqual(["Not sent to Ana Lima: Telegram refused it"]);
    // Telegram answers one after the other.
    await expect
      .poll(() => mia.row("Ana Lima").getAttribute("aria-label"))
      .toContain("Last message not sent");
  });

  it("stands in its topic once, and the list of topics shows it", async () => {
    refuse();
    const openTopic = async () => {
      await mia.page.getByRole("main").getByRole("option", { name: "Short topic" }).click();
      await mia.bubble("Short 1").waitFor();
    };
    await mia.open("Town forum");
    await mia.page.getByRole("button", { name: "Topics", exact: true }).click();
    await openTopic();
    await mia.send("Refused here");
    await mia.page.goBack();
    const row = mia.page.getByRole("main").getByRole("option", { name: "Short topic" });
    await expect.poll(() => row.getAttribute("aria-label")).toContain("Last message not sent");
    await openTopic();
    // Also once all of history is there.
    await mia.page.waitForTimeout(500);
    const refused = (await mia.texts()).filter((text) => text.includes("Refused here"));
    expect(refused).toEqual([expect.stringContaining("not sent")]);
  });
});
