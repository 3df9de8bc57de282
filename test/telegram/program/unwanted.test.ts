import { expect, it } from "vitest";
import { closeSettings, openSettings } from "../../outcomes/openSettings.ts";
import { describeProgram } from "./describeProgram.ts";

describeProgram("what the user doesn't want to see, over the real library", (given) => {
  const { mia, program, account, others, group, ana, bob, telegram } = given;
  const offer = account.addMessage(group, ana.id, "Win at the casino tonight");
  account.addMessage(group, ana.id, "Bring your own cups");
  account.addMessage(group, bob.id, "No, thank you", { replyTo: offer.id });
  group.readInbox = group.newest!.id;
  for (const message of group.messages.slice(-3, -1)) message.isPinned = true;

  const button = (name: string | RegExp) => mia.page.getByRole("button", { name, exact: true }).last();
  const field = () => mia.page.getByRole("searchbox").last();
  const seen = () => mia.page.locator("body").innerText();

  it("stands neither in the pinned bar nor in a quote, a list or among what is found", async () => {
    await mia.open("Small group");
    await button("Older pinned message").click();
    await expect.poll(seen).toMatch(/casino[\s\S]*casino[\s\S]*casino/);
    const offered = mia.bubbles.filter({ hasText: offer.text, hasNotText: "No, thank you" });
    await offered.getByText(offer.text).click({ button: "right" });
    await mia.page.getByRole("menuitem", { name: "Read later" }).click();

    await openSettings(mia, "Privacy and security");
    await button("Keyword Blocker").click();
    await mia.page.getByPlaceholder("Enter keyword").fill("casino");
    await mia.page.keyboard.press("Enter");
    await button("Back").click();
    await closeSettings(mia);
    await mia.bubble("No, thank you").getByText("[Blocked]").click();
    await mia.page.getByRole("status").getByText("[Blocked]").waitFor();
    await mia.page.getByRole("region", { name: "Pinned" }).getByText("Bring your own cups").waitFor();
    expect(await seen()).not.toContain("casino");

    await button("Chat Info").click();
    await button("Pinned Messages").click();
    await mia.page.getByRole("listitem").getByText("Bring your own cups").waitFor();
    expect(await seen()).not.toContain("casino");
    await button("Back").click();
    await button("Search chat history").click();
    await field().fill("casino");
    await mia.page.getByText("No messages found").waitFor();

    others.say(group, ana.id, "The casino again");
    await mia.row("Small group, (1 unread message, )?Ana Lima: \\[Blocked\\]").waitFor();
    await button("Search").click();
    await field().fill("casino");
    await mia.page.getByRole("tab", { name: "Message" }).click();
    await mia.page.getByText("No messages found").waitFor();
    expect(await seen()).not.toContain("casino");

    await mia.page.getByRole("navigation").getByRole("button", { name: "Messages" }).click();
    await mia.page.getByRole("banner").getByRole("button").first().click();
    await button(/Read later/).click();
    await mia.page.getByRole("listitem").getByText("[Blocked]").waitFor();
    expect(await seen()).not.toContain("casino");
  });

  it("are the messages of somebody for as long as they are blocked, also after a start without a line", async () => {
    const isThere = () => mia.bubble("No, thank you").isVisible();
    await mia.open("Small group");
    await mia.choose("No, thank you", "Delete");
    const question = mia.page.getByRole("alertdialog");
    await question.getByRole("checkbox", { name: /^Delete this/ }).uncheck();
    await question.getByRole("checkbox", { name: "Block sender" }).check();
    await question.getByRole("button", { name: "Delete" }).click();
    await expect.poll(isThere).toBe(false);
    // What they told the user alone stays.
    await mia.open("Bob Bauer");
    await mia.bubble("Line 300").waitFor();
    await mia.open("Small group");
    await mia.bubble("Bring your own cups").waitFor();
    expect(await isThere()).toBe(false);

    await program.end();
    const tunnel = telegram.line.breakDown();
    await program.start();
    await mia.open("Small group");
    await mia.bubble("Bring your own cups").waitFor();
    expect(await isThere()).toBe(false);
    tunnel.end();

    // On another device.
    account.settings.blocked = [];
    await program.end();
    await program.start();
    await mia.open("Small group");
    await expect.poll(isThere).toBe(true);
  });
});
