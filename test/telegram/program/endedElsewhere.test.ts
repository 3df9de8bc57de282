/*
 * Ends the account's sessions while two texts exist nowhere but in the program: a message sent in
 * a tunnel and a draft that was begun there. The dialog that follows has to offer both for
 * copying, and the stored preferences must lose them. A draft that Telegram already has is left
 * out.
 */
import { expect, it } from "vitest";
import { describeProgram } from "./describeProgram.ts";

describeProgram("a session that was ended elsewhere", ({ mia, program, account }) => {
  it("gives its user the words that are nowhere else, and keeps nothing of them", async () => {
    await mia.page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
    await mia.open("Bob Bauer");
    await mia.field.fill("Telegram has this draft");
    // This draft has to be marked as told before the tunnel begins, or it would belong to the
    // unsent words too.
    await expect.poll(() => program.preferences).toContain('isTold\\":true');
    const tunnel = await program.enterTunnel();
    await mia.open("Ana Lima");
    await mia.send("Sent in the tunnel");
    await mia.field.fill("Half a thought");
    await mia.bubble("Sent in the tunnel").waitFor();
    await expect.poll(() => program.preferences).toContain("Half a thought");
    account.endSessions();
    tunnel.end();

    const dialog = mia.page.getByRole("alertdialog");
    await dialog.getByText("The session was ended").waitFor();
    const words = "Sent in the tunnel\n\nHalf a thought";
    expect(await dialog.getByText("Half a thought").innerText()).toBe(words);
    // One word from either text, so neither may be left.
    await expect.poll(() => program.preferences).not.toMatch(/thought|tunnel/);
    // Pressed past it, once it was there to be seen.
    await mia.page.waitForTimeout(1000);
    // The corner lies outside the dialog. Cancel has to leave the words there for Copy.
    await mia.page.mouse.click(5, 5);
    await mia.page.getByText("Discard what you wrote?").waitFor();
    await dialog.getByRole("button", { name: "Cancel" }).click();
    await dialog.getByRole("button", { name: "Copy" }).click();
    await mia.page.getByText("Copied").waitFor();
    expect(await mia.page.evaluate(() => navigator.clipboard.readText())).toBe(words);
  });
});
