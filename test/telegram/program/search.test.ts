import { expect, it } from "vitest";
import { describeProgram } from "./describeProgram.ts";

describeProgram("the search over the real library", ({ mia, others, ana, bob, group, telegram }) => {
  const field = () => mia.page.getByRole("searchbox").last();

  it("leads from what was found in a chat to its place there", async () => {
    await mia.open("Bob Bauer");
    await mia.page.getByRole("button", { name: "Chat Info" }).click();
    await mia.page.getByRole("main").getByRole("button", { name: "Search" }).click();
    await field().fill("line 77");
    await mia.page.getByRole("button", { name: /Line 77$/ }).click();
    await mia.bubble("Line 77").waitFor();
    await mia.bubble("Line 79").waitFor();
  });

  it("leads next to what is deleted while it is pressed, and says so", async () => {
    await mia.page.getByRole("button", { name: "Back" }).last().click();
    await field().fill("line 123");
    const hit = mia.page.getByRole("button", { name: /Line 123$/ });
    await hit.hover();
    await mia.page.mouse.down();
    others.remove(bob, bob.messages.find(({ text }) => text === "Line 123")!);
    // The program hears of one after the other.
    others.say(ana, ana.id, "Gone");
    await mia.row("Ana Lima, 1 unread message").waitFor();
    await mia.page.mouse.up();
    await mia.page.getByText("Deleted message").waitFor();
    await expect.poll(() => mia.bubble("Line 124").isVisible()).toBe(true);
    const view = mia.page.viewportSize()!;
    const { y } = (await mia.bubble("Line 124").boundingBox())!;
    expect(y / view.height).toBeCloseTo(0.35, 1);
    await mia.page.getByRole("button", { name: "Back" }).last().click();
    await mia.page.getByText("No messages found").waitFor();
  });

  it("does so in the search of all chats, too", async () => {
    await mia.page.getByRole("button", { name: "Search", exact: true }).first().click();
    await field().fill("line 121");
    await mia.page.getByRole("tab", { name: "Message" }).click();
    await mia.page.getByRole("option", { name: /Line 121/ }).hover();
    await mia.page.mouse.down();
    others.remove(bob, bob.messages.find(({ text }) => text === "Line 121")!);
    others.say(ana, ana.id, "Gone, too");
    await mia.page.getByText("Gone, too").first().waitFor({ state: "attached" });
    await mia.page.mouse.up();
    await mia.page.getByText("Deleted message").waitFor();
    await expect.poll(() => mia.bubble("Line 122").isVisible()).toBe(true);
  });

  it("says what it found nothing of", async () => {
    await mia.page.getByRole("button", { name: "Search", exact: true }).first().click();
    await field().fill("line");
    await mia.page.getByRole("tab", { name: "Links" }).click();
    await mia.page.getByText("No messages found").waitFor();
  });

  it("tells who was removed, and by whom", async () => {
    await mia.open("Small group");
    others.manage(group, ana.id, (administration) => administration.remove(bob.id));
    await mia.page.getByText("Ana Lima removed Bob Bauer").waitFor();
    await mia.row("Small group, Ana Lima: Removed a member").waitFor();
  });

  it("finds what was said before a group became another one, and leads there", async () => {
    others.manage(group, ana.id, (administration) => administration.migrate());
    await mia.open("Small group");
    await expect.poll(() => mia.bubbles.count()).toBe(1);
    await mia.page.getByRole("button", { name: "Chat Info" }).click();
    await mia.page.getByRole("button", { name: "Search chat history" }).click();
    await field().fill("group 12");
    await mia.page.getByRole("button", { name: /Small group 12$/ }).click();
    await mia.bubble("Small group 12").waitFor();
  });

  it("denies nothing while it can't ask, and finds it once the line is back", async () => {
    await mia.page.getByRole("button", { name: "Search", exact: true }).first().click();
    telegram.line.breakDown();
    for (const [tab, denial] of [
      ["Chats", "No chats found"],
      ["Message", "No messages found"],
    ] as const) {
      await mia.page.getByRole("tab", { name: tab }).click();
      await field().fill(`news 5${tab.length}`);
      await mia.page.getByText("Connecting…").last().waitFor();
      expect(await mia.page.getByText(denial).count()).toBe(0);
    }
    telegram.line.recover();
    await mia.page.getByRole("option", { name: "News 57" }).waitFor();
  });
});
