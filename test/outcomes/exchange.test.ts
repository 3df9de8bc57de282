/*
 * Whatever leaves a program as text on the clipboard must work in another one. A theme link goes
 * from Ana to Ben in a message, and then both draw the same words alike. A session goes from Ana's
 * first program to her second, which logs out, loads it and writes to Ben. Both tests get the text
 * through `copied`, and the second needs nothing of the first.
 */
import { afterAll, expect, it } from "vitest";
import type { Somebody } from "../telegram/program/Somebody.ts";
import { TelegramProgram } from "../telegram/program/TelegramProgram.ts";
import { describeOutcomes } from "./describeOutcomes.ts";
import { closeSettings, openSettings } from "./openSettings.ts";

/** How the newest message looks. */
const lookOf = ({ bubbles }: Somebody): Promise<readonly string[]> =>
  bubbles.last().evaluate((bubble) => {
    const words = document.createTreeWalker(bubble, NodeFilter.SHOW_TEXT);
    // The walk stops at the text node that holds exactly these words and leaves `currentNode`
    // there, so its parent gives the style they are drawn in, which the bubble's own style need
    // not be.
    while (words.nextNode()?.nodeValue !== "How does it look?");
    const { color, fontSize, fontFamily, lineHeight } = getComputedStyle(words.currentNode.parentElement!);
    return [color, fontSize, fontFamily, lineHeight];
  });

describeOutcomes("what goes from one program to another", ({ ana, ben }) => {
  /** Ana has two desks. */
  const other = new TelegramProgram(ana.telegram);
  // `describeOutcomes` stops the programs of Ana and Ben, but knows nothing of this third one.
  afterAll(() => other.stop());
  const button = ({ page }: Somebody, name: string) => page.getByRole("button", { name }).last();

  /** Presses a button, and takes what is on the clipboard then. */
  const copied = async (user: Somebody, name: string, press: () => Promise<void>): Promise<string> => {
    const { page } = user;
    // Without this permission the page could not read the clipboard below.
    await page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
    await press();
    // The notice tells that copying is done; reading right after the press could return what was
    // there before.
    await page.getByText(name, { exact: true }).waitFor();
    return page.evaluate(() => navigator.clipboard.readText());
  };

  it("gives the other the same look, by a link in a message", async () => {
    const { page } = ana.user;
    await openSettings(ana.user, "Appearance");
    await page.getByRole("radio", { name: "Dark" }).click();
    await page.getByRole("slider", { name: "Font Size" }).press("End");
    await page.getByRole("slider", { name: "Interface Size" }).press("ArrowLeft");
    const link = await copied(ana.user, "Theme link copied", () =>
      button(ana.user, "Copy theme link").click(),
    );
    await closeSettings(ana.user);
    await ana.user.open("Ben Bauer");
    await ana.user.send(`Try this: ${link}`);

    await ben.user.open("Ana Lima");
    await ben.user.bubbles.getByRole("link").click();
    await ben.user.page.getByRole("alertdialog").getByRole("button", { name: "Apply" }).click();
    await ben.user.page.getByText("Theme applied").waitFor();
    // The words are sent after the theme was applied and are the newest message on both sides,
    // which is the one `lookOf` reads.
    await ana.user.send("How does it look?");
    await ben.user.bubble("How does it look?").waitFor();
    const look = await lookOf(ben.user);
    // White text shows that the dark look took hold. Two programs that had both kept their first
    // look would be equal as well.
    expect(look).toContain("rgb(255, 255, 255)");
    expect(look).toEqual(await lookOf(ana.user));
  });

  it("opens the account elsewhere, by its session", async () => {
    await openSettings(ana.user, "Privacy and security");
    await button(ana.user, "Account Backup").click();
    // Copying a session asks for confirmation first, so both clicks belong to the press, and the
    // notice follows the second.
    const session = await copied(ana.user, "Pyrogram session copied", async () => {
      await button(ana.user, "Copy Pyrogram session").click();
      await ana.user.page.getByRole("alertdialog").getByRole("button", { name: "Copy" }).click();
    });

    const { page } = await other.start();
    await page.getByRole("banner").getByRole("button").first().click();
    await page.getByRole("dialog").getByRole("button", { name: "Settings" }).click();
    await button(other.user, "Log Out").click();
    await page.getByRole("alertdialog").getByRole("button", { name: "Log Out" }).click();
    await button(other.user, "Restore saved account").click();
    // Nothing of it is left here.
    await page.getByText("No account sessions are backed up yet.").waitFor();
    // With nothing of Ana kept in the preferences, the pasted session is what brings the account
    // back.
    expect(other.preferences).not.toContain("Ana");
    await button(other.user, "Load Pyrogram session").click();
    await page.getByRole("textbox").fill(session);
    await button(other.user, "Load Session").click();
    await button(other.user, "Use Restored Session").click();
    await other.user.open("Ben Bauer");
    await other.user.send("From my other desk");
    // A message that reaches Ben shows that the restored account can send, not merely that its
    // chats are displayed.
    await ben.user.bubble("From my other desk").waitFor();
  });
});
