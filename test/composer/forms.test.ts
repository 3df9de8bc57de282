/*
 * Drives the poll page in a browser, from the chat's "More" panel to sending. One test has the
 * simulated server refuse the poll and checks that its words survive and can still be changed or
 * discarded. The other checks that typing runs on from field to field, and that the fields are
 * locked while the poll is on its way. Each test opens a page of its own.
 */
import { expect, it } from "vitest";
import { openProgram } from "../chats/openProgram.ts";
import { getsKeyboard } from "../support/getsKeyboard.ts";
import { openPage } from "../support/openPage.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";

it("a poll that Telegram refuses stays on its page until it is taken", async () => {
  const answers = { sendMessage: { refused: 1, error: "400 NOT_NOW", isRefusedAtOnce: true } };
  const host = await runSetUpHost({}, { simulator: { history: 2000, answers } });
  const page = await openPage({ viewport: { width: 390, height: 800 } });
  const field = (name: string) => page.getByRole("textbox", { name, exact: true });
  const send = page.getByRole("button", { name: "Send", exact: true });
  await page.goto(host.address);
  await page.getByRole("option").filter({ hasText: "Canal Street 14" }).first().click();
  await page.getByRole("button", { name: "More", exact: true }).click();
  await page.getByRole("button", { name: "Poll", exact: true }).click();

  await field("Enter a question").fill("When?");
  // The limit counts an emoji as one character, though it takes two UTF-16 units: 101 of them are
  // one too many, and 100 are accepted below.
  await field("Option 1").fill("🙂".repeat(101));
  // The outer spaces matter: after the refusal the field must still hold them, untrimmed.
  await field("Option 2").fill(" Friday ");
  await page.getByText("1 character too many").waitFor();
  expect(await send.isDisabled()).toBe(true);
  await field("Option 1").fill("🙂".repeat(100));
  await send.click();
  await page
    .getByText(/not sent|NOT_NOW|refused/i)
    .first()
    .waitFor();
  await expect.poll(() => send.isEnabled()).toBe(true);
  expect(await field("Enter a question").inputValue()).toBe("When?");
  expect(await field("Option 2").inputValue()).toBe(" Friday ");

  await page.getByRole("button", { name: "Add option" }).click();
  // Enter removes the very row whose button has the focus, so the focus has to move on to a field
  // instead of getting lost.
  await page.getByRole("button", { name: "Remove" }).first().press("Enter");
  await getsKeyboard(field("Option 1"));

  await page.keyboard.press("Escape");
  await page.getByRole("button", { name: "Discard" }).click();
  // The button that opened the page is gone with its panel.
  await page.locator("[contenteditable=true]:focus").waitFor();
});

it("a poll is written line by line; while it is being sent it takes no more words, which would be lost", async () => {
  const page = await openProgram({ simulator: { history: 100, distance: 1500 } });
  const field = (name: string) => page.getByRole("textbox", { name, exact: true });
  await page.getByRole("option").filter({ hasText: "Canal Street 14" }).first().click();
  await page.getByRole("button", { name: "More", exact: true }).click();
  await page.getByRole("button", { name: "Poll", exact: true }).click();
  await field("Enter a question").click();
  // Each line break presses Enter, which goes on to the next field: Soup lands in option 1, Bread
  // in 2 and Cheese in 3, without a click on "Add option".
  await page.keyboard.type("What do we bring?\nSoup\nBread\nCheese");
  expect(await field("Option 2").inputValue()).toBe("Bread");
  expect(await field("Option 3").inputValue()).toBe("Cheese");
  await page.getByRole("button", { name: "Send", exact: true }).click();
  // `isEditable` reads the state once and doesn't wait for it to change, so these checks count on
  // the sending still being under way.
  expect(await field("Enter a question").isEditable()).toBe(false);
  expect(await field("Option 2").isEditable()).toBe(false);
  // It would keep the poll for another time, though it is sent.
  expect(await page.getByRole("button", { name: "Add option" }).isDisabled()).toBe(true);
  await field("Enter a question").waitFor({ state: "detached" });
});
