import { expect, it } from "vitest";
import { Administration } from "../world/Administration.ts";
import { addDiscussion } from "../world/addDiscussion.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import { silence } from "../world/ServerMember.ts";
import { describeProgram } from "./describeProgram.ts";

describeProgram("somebody whose rights change", ({ account, ana, bob, club, mia }) => {
  const { group } = addDiscussion(account, 700, [ana.id, bob.id]);
  const change = (chat: ServerChat, how: (by: Administration) => ReturnType<Administration["join"]>) =>
    account.tell(...how(new Administration(account, chat, ana.id)));
  const own = (chat: ServerChat) =>
    chat.messages.flatMap(({ from, text }) => (from === account.me && text ? text : []));
  const button = (name: string | RegExp) => mia.page.getByRole("button", { name }).last();

  it("waits for the end of slow mode with what they wrote, and goes on by themselves", async () => {
    await mia.open("Big club");
    change(club, (by) => by.slowDown(8));
    await mia.send("One");
    await button(/^Slow mode is on .* in \d seconds?\.$/).waitFor();
    await mia.send("Two");
    await mia.page.getByText(/^Slow mode is on/).waitFor();
    expect(await mia.field.innerText()).toBe("Two");
    await button("Send").click();
    await expect.poll(() => own(club).slice(-2)).toEqual(["One", "Two"]);
    change(club, (by) => by.slowDown(0));
  });

  it("keeps what they are writing when they are muted, and writes on when they may again", async () => {
    await mia.open("Big club");
    await mia.field.fill("Half a sen");
    await mia.bubble("Big club 200").getByText("Big club 200").first().click({ button: "right" });
    const quote = mia.page.getByRole("menuitem", { name: "Quote" });
    await quote.waitFor();
    change(club, (by) => by.restrict(account.me, { ...silence, send_reactions: true }));
    await mia.page.getByText("You are muted").waitFor();
    // It was offered a moment ago.
    await quote.click();
    await quote.waitFor({ state: "detached" });
    expect(await mia.page.getByRole("group", { name: "Unsent text" }).innerText()).toContain("Half a sen");
    await mia.bubble("Big club 200").getByText("Big club 200").first().click({ button: "right" });
    await mia.page.getByRole("menuitem", { name: "Copy" }).waitFor();
    const offered = quote.or(mia.page.getByText("👍"));
    await expect.poll(() => offered.count()).toBe(0);
    await mia.page.keyboard.press("Escape");
    change(club, (by) => by.restrict(account.me, undefined));
    await expect.poll(() => mia.field.innerText()).toBe("Half a sen");
  });

  it("comments where guests may, joins where they have to, and else reads why not", async () => {
    await mia.open("Daily");
    await mia
      .bubble("Daily post 20")
      .getByRole("button", { name: /omment/ })
      .click();
    await mia.page.getByText("Comment 40").waitFor();
    const field = mia.page.getByRole("textbox", { name: "Be kind" });
    await field.fill("As a guest");
    await field.press("Enter");
    await expect.poll(() => own(group)).toEqual(["As a guest"]);
    await field.fill("As a member");
    change(group, (by) => by.demandJoining(true));
    await button("Join the group to write here").click();
    await button("Send").click();
    await expect.poll(() => own(group)).toEqual(["As a guest", "As a member"]);
    await field.fill("Too late");
    change(group, (by) => by.restrict(account.me, silence));
    // The toast of the test before this one may still say the same.
    await mia.page.getByRole("dialog").getByText("You are muted").waitFor();
    expect([await field.inputValue(), await field.isEditable()]).toEqual(["Too late", false]);
    await button("Close").click();
  });

  it("can do nothing more with a group's messages once they are removed, until they are back", async () => {
    await mia.open("Big club");
    await mia.choose("Big club 198", "Select multiple");
    change(club, (by) => by.remove(account.me));
    await mia.page.getByText("You were removed from this group").waitFor();
    await button("Chat Info").click();
    await mia.page.getByRole("heading", { name: "Chat Info" }).waitFor();
    expect(await button("Search chat history").count()).toBe(0);
    change(club, (by) => by.add(account.me));
    await button("Search chat history").waitFor();
    await button("Back").click();
    await mia.bubble("Big club 198").waitFor();
  });

  it("forwards only to where they may write", async () => {
    await mia.open("Ana Lima");
    await mia.choose("Line 5", "Forward");
    const chats = mia.page.getByRole("main").getByRole("option");
    await chats.filter({ hasText: "Bob Bauer" }).waitFor();
    // A channel that they only read, and the group where they were muted.
    expect(await chats.filter({ hasText: /News|Daily/ }).count()).toBe(0);
  });
});
