/*
 * Plays a server that does what it is asked but answers with an error, and checks that the program
 * ends up with what Telegram really has. In the first test news of the message is held back until
 * its writer has seen a refusal and tried again. In the second the errors outlast the library's
 * patience, and nothing on the screen may tell of them. Both compare the account's messages with
 * the drawn ones, so a double would show on either side.
 */
import { expect, it } from "vitest";
import { Deferred } from "../../../src/base/Deferred.ts";
import { addDiscussion } from "../world/addDiscussion.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import { describeProgram } from "./describeProgram.ts";

/** Errors that say nothing of the message: after half a minute of them the library gives up. */
const error = { code: 500, text: "INTERNAL_SERVER_ERROR" };

describeProgram("what Telegram has though the library gave up on it", ({ account, ana, bob, group, mia }) => {
  const { group: guests } = addDiscussion(account, 700, [ana.id, bob.id]);
  // Messages without text are left out, so that the lists hold nothing but what was typed.
  const own = ({ messages }: ServerChat) =>
    messages.flatMap(({ from, text }) => (from === account.me && text ? text : []));

  it("goes out once though the library hears of it late, also when its writer tries again", async () => {
    const chats: Readonly<Record<string, ServerChat>> = {
      "Bob Bauer": bob,
      "Small group": group,
    };
    const news = new Deferred<void>();
    // With `isDone` the message lands in its chat although the sender hears of an error.
    // `toldAfter` keeps the news of it back until the promise is resolved.
    account.rules.push({
      method: "messages.sendMessage",
      refusal: error,
      isDone: true,
      toldAfter: news.promise,
    });
    for (const name of Object.keys(chats)) {
      await mia.open(name);
      await mia.send("Heard late");
    }
    await mia.open("Bob Bauer");
    await mia.seeRefusal("Heard late");
    // With the rule gone a second sending would succeed, and the chat would have the text twice.
    account.rules.length = 0;
    await mia.choose("Heard late", "Try again");
    // Time to send it, if it was to be sent twice.
    await mia.page.waitForTimeout(3000);
    news.resolve();
    for (const [name, chat] of Object.entries(chats)) {
      await mia.open(name);
      const shown = async () => (await mia.texts()).filter((text) => text.includes("Heard late"));
      // Exactly one bubble, and a sent one: a refused one left beside it would make the list
      // longer.
      await expect.poll(shown, { timeout: 30_000 }).toEqual([expect.stringMatching(/, sent$/)]);
      expect(own(chat).filter((text) => text === "Heard late")).toHaveLength(1);
    }
  });

  it("is there once, in its chat and below a post, and no words come back, nor what was deleted", async () => {
    await mia.open("Daily");
    await mia
      .bubble("Daily post 20")
      .getByRole("button", { name: /omment/ })
      .click();
    await mia.page.getByText("Comment 40").waitFor();
    // Nothing holds the news back here, but sending and deleting both keep failing for the
    // library.
    account.rules.push(
      { method: "messages.sendMessage", refusal: error, isDone: true },
      { method: "messages.deleteMessages", refusal: error, isDone: true },
    );
    const field = mia.page.getByRole("textbox", { name: "Be kind" });
    await field.fill("As a guest");
    await field.press("Enter");
    await expect.poll(() => own(guests)).toEqual(["As a guest"]);
    await mia.page.getByRole("button", { name: "Close" }).last().click();
    await mia.open("Ana Lima");
    await mia.send("As a friend");
    await expect.poll(() => own(ana)).toEqual(["As a friend"]);
    await mia.choose("Line 5", "Delete");
    await mia.page.getByRole("button", { name: "Delete", exact: true }).last().click();
    // Longer than the half minute after which the library gives up, so a complaint about it would
    // have come by now.
    await mia.page.waitForTimeout(45_000);
    account.rules.length = 0;
    const toasts = mia.page.getByText(/^Not sent|failed|^Could not/);
    expect([await toasts.count(), await mia.bubble("Line 5").count()]).toEqual([0, 0]);
    const states = async () => (await mia.texts()).filter((text) => text.includes("As a friend"));
    expect(await states()).toEqual([expect.stringMatching(/, sent$/)]);
    await mia.open("Daily");
    await mia
      .bubble("Daily post 20")
      .getByRole("button", { name: /omment/ })
      .click();
    await mia.page.getByText("As a guest").waitFor();
    // The empty field shows that the comment didn't come back as a draft, and the 1 that it isn't
    // drawn twice.
    expect([await field.inputValue(), await mia.page.getByText("As a guest").count()]).toEqual(["", 1]);
  });
});
