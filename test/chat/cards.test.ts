import type { Page } from "playwright-core";
import { afterEach, beforeAll, expect, it } from "vitest";
import { afterReading } from "../support/afterReading.ts";
import { openTestPage } from "../support/openTestPage.ts";
import { turnWheel } from "../support/turnWheel.ts";
import type { Handles } from "./screenPage.tsx";

declare const handles: Handles;

let page: Page;

beforeAll(async () => {
  page = await openTestPage("test/chat/screen.html", { viewport: { width: 400, height: 800 } });
});

afterEach(() => page.evaluate(() => handles.close()));

const button = (name: string) => page.getByRole("button", { name, exact: true }).last();

/** Goes up in the chat until the text is there. */
async function reach(text: string) {
  const found = page.locator("[data-bubble-row]", { hasText: text }).last();
  await page.mouse.move(200, 400);
  while ((await found.count()) === 0) {
    await turnWheel(page, -400);
    await page.evaluate(() => handles.stood());
  }
  return found;
}

it("shows on a bot's button that it waits, and for how long", async () => {
  await page.evaluate(() => handles.open("Tram Bot"));
  await button("Menu").click();
  await page.getByRole("button", { name: "/buttons" }).click();
  const slow = button("Slowly");
  await slow.press("Enter");
  expect(await slow.getAttribute("aria-busy")).toBe("true");
  await button("Alert").press("Enter");
  await page.getByRole("alertdialog", { name: "Tram Bot" }).getByText("must know its limits").waitFor();
  await afterReading(page);
  await page.keyboard.press("Enter");
  await page.getByText("Noted: slowly").waitFor();
  expect(await slow.getAttribute("aria-busy")).toBe("false");
});

it("votes by the keyboard alone, and takes the vote back", async () => {
  await page.evaluate(() => handles.open("Scrapbook"));
  const poll = await reach("Which colours for the door?");
  await poll.getByRole("checkbox", { name: "Blue" }).press("Space");
  await poll.getByRole("checkbox", { name: "Green" }).press("Space");
  await poll.getByRole("button", { name: "Vote" }).press("Enter");
  await poll.getByText("22 votes").waitFor();
  expect(await poll.getByRole("img", { name: "Your answer" }).count()).toBe(2);
  await poll.getByRole("button", { name: "Retract vote" }).press("Enter");
  await poll.getByText("20 votes").waitFor();
  expect(await poll.getByRole("checkbox", { checked: true }).count()).toBe(0);
});
