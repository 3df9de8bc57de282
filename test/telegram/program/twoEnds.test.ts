import { afterAll, beforeAll, expect, it } from "vitest";
import { describeLibrary } from "../describeLibrary.ts";
import type { Somebody } from "./Somebody.ts";
import { conversationOf, TwoEnds } from "./TwoEnds.ts";

/** Each test goes on where the one before it ended. */
describeLibrary("two people who talk to each other", () => {
  const { ana, ben } = new TwoEnds();
  beforeAll(async () => {
    ana.account.addMessage(ana.account.openChat("user", ben.account.me), ben.account.me, "Hello Ana");
    ben.account.addMessage(ben.account.openChat("user", ana.account.me), ben.account.me, "Hello Ana");
    await Promise.all([ana.program.start(), ben.program.start()]);
  });
  afterAll(() => Promise.all([ana.program.stop(), ben.program.stop()]));

  const button = ({ page }: Somebody, name: string | RegExp) => page.getByRole("button", { name }).last();
  const screens = () => Promise.all([ana, ben].map(conversationOf));
  /** Both show this, and nothing else since the messages before it. */
  const bothTell = async (...messages: string[]) => {
    const wanted = [messages, messages];
    await expect
      .poll(async () => (await screens()).map((all) => all.slice(-messages.length)))
      .toEqual(wanted);
  };

  /** Ana deletes what she wrote, for both. */
  const remove = async (text: string) => {
    await ana.user.bubbles
      .and(ana.user.page.getByLabel(`, ${text}`))
      .getByText(text)
      .click({ button: "right" });
    await ana.user.page.getByRole("menuitem", { name: "Delete" }).click();
    await ana.user.page.getByRole("alertdialog").getByRole("button", { name: "Delete" }).click();
  };

  it("says read only once the other has seen it, and who is there and types", async () => {
    await ana.user.open("Ben Bauer");
    await ana.user.page.getByText("Online").last().waitFor();
    await ana.user.send("Are you there?");
    await ben.user.row("Ana Lima, 1 unread message").waitFor();
    await ana.user.seeSent("there?");
    await ben.user.open("Ana Lima");
    await ana.user.bubbles.and(ana.user.page.getByLabel(/there\?, read/)).waitFor();
    await ben.user.field.pressSequentially("Ye");
    await ana.user.page.getByText("Typing").waitFor();
    await ben.user.send("Yes");
    await bothTell("Ana Lima: Are you there?", "Ben Bauer: Yes");
  });

  it("changes and deletes for both, also what the other answers just then", async () => {
    await ana.user.send("Lunch at one?");
    await ben.user.bubble("Lunch at one?").waitFor();
    await ben.user.choose("Lunch at one?", "Quote");
    await ana.user.choose("Lunch at one?", "Edit");
    await ana.user.send("Lunch at two?");
    await ben.user.page.getByText("Ana Lima: Lunch at two?").waitFor();
    await ben.user.send("Fine");
    await bothTell("Ana Lima: Lunch at two?, edited", 'Ben Bauer: Fine to "Lunch at two?"');
    await ana.user.send("Or never");
    await ben.user.choose("Or never", "Quote");
    await ben.user.field.fill("Why?");
    const answered = ben.user.page.getByText("Ana Lima: Or never");
    await answered.waitFor();
    await remove("Lunch at two?");
    await remove("Or never");
    await answered.waitFor({ state: "detached" });
    await ben.user.send("Why?");
    await bothTell("Ben Bauer: Yes", 'Ben Bauer: Fine to "Deleted message"', "Ben Bauer: Why?");
  });

  it("misses nothing while away, and sees nothing of what was deleted meanwhile", async () => {
    const tunnel = await ben.program.enterTunnel();
    await ben.user.send("From the tunnel");
    for (const text of ["A secret", "No secret"]) await ana.user.send(text);
    await remove("A secret");
    await expect.poll(() => ana.account.openChat("user", ben.account.me).newest?.text).toBe("No secret");
    tunnel.end();
    await bothTell("Ana Lima: No secret", "Ben Bauer: From the tunnel");
    expect(await ben.user.row("Ana Lima").getAttribute("aria-label")).not.toContain("A secret");
  });

  it("belongs to a group that the other made, and votes with them there", async () => {
    const { page } = ana.user;
    await button(ana.user, "Add friend/group").click();
    await page.getByRole("menuitem", { name: "Create group" }).click();
    await page.getByRole("listbox", { name: "Start group chat" }).getByRole("option").click();
    await button(ana.user, /^Done \(/).click();
    await page.getByRole("textbox", { name: "Group name" }).fill("Picnic");
    await button(ana.user, "Done").click();
    await ben.user.open("Picnic");
    await bothTell("Group chat created", "Ben Bauer joined the group");
    await button(ben.user, "More").click();
    await button(ben.user, "Poll").click();
    await ben.user.page.getByRole("textbox", { name: "Enter a question" }).fill("When?");
    for (const [index, day] of ["Saturday", "Sunday"].entries())
      await ben.user.page.getByRole("textbox", { name: `Option ${index + 1}` }).fill(day);
    await button(ben.user, /^Send/).click();
    await ana.user.bubble("When?").getByText("Sunday").click();
    await ben.user.bubble("When?").getByText("1 vote").waitFor();
    await ben.user.bubble("When?").getByText("Sunday").click();
    for (const { user } of [ana, ben]) await user.bubble("When?").getByText("2 votes").waitFor();
  });
});
