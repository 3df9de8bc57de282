import { expect, it } from "vitest";
import { Deferred } from "../../../src/base/Deferred.ts";
import { describeProgram } from "./describeProgram.ts";

describeProgram("the user's account over the real library", ({ mia, ana, bob, others, account }) => {
  const { rules, settings } = account;
  for (const [index, device] of ["Phone", "Tablet"].entries()) settings.addDevice(index + 1, device);
  account.addPerson({ id: 1003, firstName: "Cleo", username: "cleocruz" });
  // Somebody else: the library knows the names of those whom it has met, and asks nobody for them.
  account.addPerson({ id: 1004, firstName: "Dana" });
  settings.blocked = [1004];

  const button = (name: string | RegExp) => mia.page.getByRole("button", { name }).last();
  const sure = (name: string) => mia.page.getByRole("alertdialog").getByRole("button", { name }).click();

  it("hears of a refusal after something was forwarded", async () => {
    await mia.open("Ana Lima");
    bob.refusal = { code: 403, text: "CHAT_WRITE_FORBIDDEN" };
    await mia.choose("Line 5", "Forward");
    await mia.page.getByRole("listbox", { name: "Forward to" }).getByText("Bob Bauer").click();
    await mia.page.getByText("Not sent to Bob Bauer: You can’t send messages in this chat").waitFor();
    bob.refusal = undefined;
  });

  it("forwards what is left when one of the messages was deleted a moment ago", async () => {
    await mia.open("Ana Lima");
    await mia.choose("Line 4", "Select multiple");
    await mia.bubble("Line 5").click();
    await mia.page.getByRole("toolbar").getByRole("button", { name: "Forward" }).click();
    ana.messages.splice(
      ana.messages.findIndex(({ text }) => text === "Line 4"),
      1,
    );
    await mia.page.getByRole("listbox", { name: "Forward to" }).getByText("Bob Bauer").click();
    await mia.page.getByText("Forwarded 1 message", { exact: true }).waitFor();
    expect(bob.newest?.text).toBe("Line 5");
    await mia.open("Bob Bauer");
    await mia.bubble("Line 5").waitFor();
    await mia.bubble("Line 4").waitFor({ state: "detached" });
  });

  it("isn't led away from another chat by a link that was slow", async () => {
    await mia.open("Ana Lima");
    others.say(ana, ana.id, "Ask @cleocruz", {
      entities: [{ _: "messageEntityMention", offset: 4, length: 9 }],
    });
    const answer = new Deferred<void>();
    rules.push({ method: "contacts.resolveUsername", until: answer.promise, times: 1 });
    const link = mia.page.getByRole("link", { name: "@cleocruz" });
    await link.click();
    await expect.poll(() => link.getAttribute("aria-busy")).toBe("true");
    await mia.open("Bob Bauer");
    answer.resolve();
    await mia.page.waitForTimeout(500);
    expect(await mia.page.getByRole("heading", { level: 1 }).last().textContent()).toBe("Bob Bauer");
  });

  it("sees a session go once it is over, and whom Telegram leaves blocked", async () => {
    await mia.page.getByRole("button", { name: "Mia" }).first().click();
    await button("Settings").click();
    await button("Privacy and security").click();
    await button("Logged-in devices").click();
    const answer = new Deferred<void>();
    rules.push({ method: "account.resetAuthorization", until: answer.promise, times: 1 });
    await button(/Tablet/).click();
    await sure("Terminate");
    await button(/Tablet/)
      .getByRole("progressbar")
      .waitFor();
    answer.resolve();
    await button(/Tablet/).waitFor({ state: "detached" });
    // Another device is quicker with this one.
    settings.devices = [];
    await button(/Phone/).click();
    await sure("Terminate");
    await mia.page.getByText("No other devices are logged in").waitFor();
    expect(await mia.page.getByText("Action failed").count()).toBe(0);

    await button("Back").click();
    await button("Blocked users").click();
    rules.push({ method: "contacts.unblock", times: 1, refusal: { code: 400, text: "PEER_ID_INVALID" } });
    await button("Unblock").click();
    await mia.page.getByText("No blocked users").waitFor({ state: "detached" });
    await mia.page.getByRole("listitem").filter({ hasText: "Dana" }).waitFor();
  });
});
