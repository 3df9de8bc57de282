/*
 * Runs the chat screen in a browser and works it mainly by keyboard: selecting messages, answering
 * in a thread and walking through pinned ones. All tests share one page that is opened once; each
 * opens its own chat, and `handles.close` is called after it. `handles` lives in the page and not
 * in this process, so it is reached only inside `page.evaluate`. Scrolling and opening end with
 * `handles.stood`, before positions are read.
 */
import type { Locator, Page } from "playwright-core";
import { afterEach, beforeAll, expect, it } from "vitest";
import { openTestPage } from "../support/openTestPage.ts";
import { turnWheel } from "../support/turnWheel.ts";
import type { Handles } from "./screenPage.tsx";

// Selecting, answering in a thread and the pinned bar, as somebody uses them who has no mouse.

declare const handles: Handles;

let page: Page;

beforeAll(async () => {
  page = await openTestPage("test/chat/screen.html", { viewport: { width: 400, height: 800 } });
});
afterEach(() => page.evaluate(() => handles.close()));

async function open(title: string): Promise<void> {
  // The function runs in the page and can't see variables from here, so the title is handed over
  // as an argument.
  await page.evaluate((name) => handles.open(name), title);
  await page.waitForFunction(() => document.querySelectorAll("article").length > 2);
  await page.evaluate(() => handles.stood());
}

async function choose(message: Locator, action: string): Promise<void> {
  await message.focus();
  await page.keyboard.press("Shift+F10");
  // Without `exact`, names match by part and regardless of case, so "Pin" would also fit "Unpin".
  await page.getByRole("menuitem", { name: action, exact: true }).press("Enter");
}

async function wheel(pixels: number): Promise<void> {
  await turnWheel(page, pixels);
  await page.evaluate(() => handles.stood());
}

/** What the message in the middle of the screen says. */
const textInView = () =>
  page.evaluate(() => document.elementFromPoint(200, 400)?.closest("article")?.textContent);

/**
 * Functions, because `page` is set only in `beforeAll`, after these lines have run.
 */
const field = () => page.locator("[contenteditable=true]");
const ticked = () => page.getByRole("checkbox", { checked: true });

it("selects with the keyboard while messages arrive, and keeps what is being written", async () => {
  await open("Ben Okafor");
  await field().fill("Half a sentence");
  await choose(page.getByRole("article").last(), "Select multiple");
  await page.getByRole("heading", { name: "1 message selected" }).waitFor();
  expect(await field().isVisible()).toBe(false);
  // Choosing has ticked one message, Space ticks the one above, and Enter a third after three
  // others have arrived. Arrivals must move neither the focus nor the ticks, or the count wouldn't
  // be 3.
  await page.keyboard.press("ArrowUp");
  await page.keyboard.press("Space");
  await page.evaluate(() => handles.storm("Ben Okafor", ["updateNewMessage"], 3));
  await page.keyboard.press("ArrowUp");
  await page.keyboard.press("Enter");
  await page.getByRole("heading", { name: "3 messages selected" }).waitFor();
  expect(await ticked().count()).toBe(3);
  await page.keyboard.press("Escape");
  await ticked().first().waitFor({ state: "detached" });
  // The field was away during the selection, so its text has to come back with it.
  expect(await field().innerText()).toBe("Half a sentence");
});

it("tells a screen reader what arrives, and only the number of much", async () => {
  await open("Lindqvists");
  const said = page.getByRole("log").getByRole("paragraph");
  await page.evaluate(() => handles.storm("Lindqvists", ["updateNewMessage"]));
  await said.waitFor();
  const arrived = await page.getByRole("article").last().getAttribute("aria-label");
  expect(await said.allInnerTexts()).toEqual([arrived]);
  await page.evaluate(() => handles.storm("Lindqvists", ["updateNewMessage"], 5, 1000));
  // The whole log is compared: the summary stands alone, without the five messages and without the
  // one announced before.
  await expect.poll(() => said.allInnerTexts()).toEqual(["5 new messages"]);
});

it("selects an album as one", async () => {
  await open("Scrapbook");
  const album = page.getByRole("article").filter({ hasText: "Five days, five pictures" });
  // The wheel acts where the pointer is, so it has to be over the messages first.
  await page.mouse.move(200, 400);
  // Older messages aren't in the page until they are scrolled to, so the album is looked for after
  // each turn.
  while ((await album.count()) === 0) await wheel(-1500);
  await choose(album, "Select multiple");
  // The five pictures have one checkbox between them, and unticking it ends the selection.
  expect(await ticked().count()).toBe(1);
  await page.keyboard.press("Space");
  await ticked().waitFor({ state: "detached" });
});

it("keeps an answer that wasn't sent, and sends it once however slow the thread is", async () => {
  await open("Slow Kitchen");
  const comments = page.getByRole("button", { name: "4 comments" }).last();
  const answer = page.getByRole("textbox", { name: "Be kind" });
  await comments.click();
  await answer.fill("Mine is spelt");
  await page.keyboard.press("Escape");
  await answer.waitFor({ state: "detached" });
  await comments.click();
  expect(await answer.inputValue()).toBe("Mine is spelt");
  await page.getByRole("dialog").getByRole("article").first().waitFor();
  // The thread's history is held back while the answer is sent. The field must empty at once all
  // the same, and what is typed meanwhile must survive the thread's return.
  await page.evaluate(() => handles.holdHistory());
  await answer.press("Enter");
  await expect.poll(() => answer.inputValue()).toBe("");
  await answer.fill("And honey");
  await page.evaluate(() => handles.releaseHistory());
  // A locator that fits two elements makes `waitFor` fail, so this also shows that the answer is
  // there only once.
  await page.getByRole("dialog").getByRole("article").filter({ hasText: "Mine is spelt" }).waitFor();
  expect(await answer.inputValue()).toBe("And honey");
  await page.keyboard.press("Escape");
});

it("leads through the pinned messages, also to one that lies behind the bar", async () => {
  await open("Ben Okafor");
  await page.mouse.move(200, 400);
  await wheel(-1200);
  // The text is read once, now, so the locator stays with this message when another comes to the
  // middle of the screen.
  const upper = page
    .getByRole("article")
    .filter({ hasText: (await textInView())! })
    .first();
  await choose(upper, "Pin");
  const bar = page.getByRole("region", { name: "Pinned Messages" });
  await bar.waitFor();
  // Distance from the bar's top edge to that of the message. Turning the wheel by just this much
  // brings the two together, so the message lies behind the bar.
  const top = async () => (await upper.boundingBox())!.y - (await bar.boundingBox())!.y;
  await wheel(await top());
  expect(await top()).toBeLessThan(20);
  await bar.getByRole("button").first().press("Enter");
  await expect.poll(top).toBeGreaterThan(48);

  await choose(page.getByRole("article").last(), "Pin");
  const [newer, older] = ["Newer", "Older"].map((age) =>
    bar.getByRole("button", { name: `${age} pinned message` }),
  );
  // With two pinned messages, one step back reaches the oldest: "Older" has nowhere left to go,
  // while "Newer" has.
  await older!.press("Enter");
  await expect.poll(() => older!.isDisabled()).toBe(true);
  expect(await newer!.isEnabled()).toBe(true);
  await expect.poll(top).toBeGreaterThan(48);
});
