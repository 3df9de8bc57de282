import { expect, it } from "vitest";
import { addDiscussion } from "../world/addDiscussion.ts";
import type { ServerChat } from "../world/ServerChat.ts";
import { describeProgram } from "./describeProgram.ts";

/** Errors that say nothing of the message: after half a minute of them the library gives up. */
const error = { code: 500, text: "INTERNAL_SERVER_ERROR" };

describeProgram("what Telegram has though the library gave up on it", ({ account, ana, bob, mia }) => {
  const { group } = addDiscussion(account, 700, [ana.id, bob.id]);
  const own = ({ messages }: ServerChat) =>
    messages.flatMap(({ from, text }) => (from === account.me && text ? text : []));

  it("is there once, in its chat and below a post, and no words come back", async () => {
    await mia.open("Daily");
    await mia
      .bubble("Daily post 20")
      .getByRole("button", { name: /omment/ })
      .click();
    await mia.page.getByText("Comment 40").waitFor();
    account.rules.push({ method: "messages.sendMessage", refusal: error, isDone: true });
    const field = mia.page.getByRole("textbox", { name: "Be kind" });
    await field.fill("As a guest");
    await field.press("Enter");
    await expect.poll(() => own(group)).toEqual(["As a guest"]);
    await mia.page.getByRole("button", { name: "Close" }).last().click();
    await mia.open("Ana Lima");
    await mia.send("As a friend");
    await expect.poll(() => own(ana)).toEqual(["As a friend"]);
    await mia.page.waitForTimeout(45_000);
    account.rules.length = 0;
    const toasts = mia.page.getByText(/^Not sent|failed/);
    expect(await toasts.count()).toBe(0);
    const states = async () => (await mia.texts()).filter((text) => text.includes("As a friend"));
    expect(await states()).toEqual([expect.stringMatching(/, sent$/)]);
    await mia.open("Daily");
    await mia
      .bubble("Daily post 20")
      .getByRole("button", { name: /omment/ })
      .click();
    await mia.page.getByText("As a guest").waitFor();
    expect([await field.inputValue(), await mia.page.getByText("As a guest").count()]).toEqual(["", 1]);
  });
});
