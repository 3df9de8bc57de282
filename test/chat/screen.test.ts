import type { Page } from "playwright-core";
import { afterAll, afterEach, beforeAll, expect, it } from "vitest";
import { type BrowserRun, openBrowser } from "../support/openBrowser.ts";
import { pageAddress } from "../support/pageAddress.ts";
import type { Handles } from "./screenPage.tsx";

declare const handles: Handles;

let browser: BrowserRun;
let page: Page;

beforeAll(async () => {
  browser = await openBrowser();
  page = await browser.newPage({ viewport: { width: 400, height: 800 } });
  await page.goto(pageAddress("test/chat/screen.html"));
  await page.waitForFunction(() => "handles" in window);
});

afterAll(async () => {
  await browser?.close();
});

afterEach(() => page.evaluate(() => handles.close()));

async function open(title: string): Promise<void> {
  await page.evaluate((name) => handles.open(name), title);
  await page.waitForFunction(() => handles.scroller()?.querySelector("[data-bubble-row]"));
  await page.evaluate(() => handles.stood());
}

const distanceToEnd = () =>
  page.evaluate(() => {
    const { scrollHeight, clientHeight, scrollTop } = handles.scroller()!;
    return scrollHeight - clientHeight - scrollTop;
  });

/** The upper edge of a text, as a share of the transcript's height. */
const placeOf = (text: string) =>
  page
    .getByText(text)
    .first()
    .evaluate((element) => {
      const view = handles.scroller()!.getBoundingClientRect();
      return (element.getBoundingClientRect().top - view.top) / view.height;
    });

/** Scrolls as a reader does and waits until everything stands. */
async function wheel(pixels: number): Promise<void> {
  await page.mouse.move(200, 400);
  await page.mouse.wheel(0, pixels);
  await page.evaluate(() => handles.stood());
}

/** The first message that begins in the view, and where. */
const reading = () =>
  page.evaluate(() => {
    const scroller = handles.scroller()!;
    const origin = scroller.getBoundingClientRect().top;
    for (const row of scroller.querySelectorAll("[data-bubble-row]")) {
      const top = row.getBoundingClientRect().top - origin;
      if (top >= 0) return { text: row.textContent, top };
    }
    return undefined;
  });

it("opens at the first unread message, and otherwise at the newest", async () => {
  await open("Canal Street 14");
  // The divider keeps 8 px of its own above its text.
  expect(await placeOf("New messages below")).toBeCloseTo(0.13, 1);
  await page.evaluate(() => handles.close());
  await open("Scrapbook");
  expect(await distanceToEnd()).toBeLessThan(1);
});

it("returns to where the reader left the chat", async () => {
  await open("Ben Okafor");
  for (let turn = 0; turn < 8; turn++) await wheel(-700);
  const before = await reading();
  await page.evaluate(() => handles.close());
  await open("Ana Ferreira");
  await page.evaluate(() => handles.close());
  await open("Ben Okafor");
  const after = await reading();
  expect(after?.text).toBe(before?.text);
  expect(Math.abs(after!.top - before!.top)).toBeLessThanOrEqual(1);
});

it("follows a new message only when the reader is at the end", async () => {
  await open("Ana Ferreira");
  await page.evaluate(() => handles.storm("Ana Ferreira", ["updateNewMessage"]));
  await expect.poll(distanceToEnd).toBeLessThan(1);

  await wheel(-900);
  const before = await reading();
  await page.evaluate(() => handles.storm("Ana Ferreira", ["updateNewMessage"], 2));
  await page
    .getByText(/new message/)
    .last()
    .waitFor();
  const after = await reading();
  expect(after?.text).toBe(before?.text);
  expect(Math.abs(after!.top - before!.top)).toBeLessThanOrEqual(1);
  await page.getByRole("button", { name: /new message/ }).click();
  await expect.poll(distanceToEnd).toBeLessThan(1);
});

it("loads older pages under the reader's hand, and finds the way back", async () => {
  await open("Karin Lindqvist");
  const height = () => page.evaluate(() => handles.scroller()!.scrollHeight);
  const first = await height();
  for (let turn = 0; turn < 8; turn++) await wheel(-2500);
  expect(await height()).toBeGreaterThan(first + 5000);
  await page.getByRole("button", { name: "Go to the newest messages" }).click();
  await expect.poll(distanceToEnd).toBeLessThan(1);
});

it("goes on to newer messages where the first window ends", async () => {
  await open("Canal Street 14");
  const height = () => page.evaluate(() => handles.scroller()!.scrollHeight);
  const first = await height();
  for (let turn = 0; turn < 6; turn++) await wheel(2500);
  expect(await height()).toBeGreaterThan(first + 3000);
  // They were neither counted as new nor marked as read.
  await page.getByText("1284 new messages").waitFor();
});

it("stays when a page above it fails", async () => {
  await open("Karin Lindqvist");
  const before = await reading();
  await page.evaluate(() => handles.openBroken());
  await page.getByText("This page can't be shown").waitFor();
  await page.evaluate(() => handles.close());
  await page.evaluate(() => handles.stood());
  expect(await reading()).toEqual(before);
});

it("doesn't mark as read what was only loaded below the view", async () => {
  await open("Slow Hikers");
  await page.locator("section[aria-label]").press("End");
  await page.evaluate(() => handles.stood());
  expect(await distanceToEnd()).toBeGreaterThan(200);
  const unread = await page.evaluate(() => handles.unreadCount("Slow Hikers"));
  expect(unread).toBeGreaterThan(0);
});

it("shows nothing to somebody with the decoy PIN, and asks for nothing", async () => {
  await page.evaluate(() => handles.lock("1234", "9999"));
  const sent = await page.evaluate((name) => {
    const before = handles.library.sent.length;
    handles.open(name);
    return before;
  }, "Karin Lindqvist");
  await page.getByText("No messages").waitFor();
  expect(await page.evaluate((before) => handles.library.sent.slice(before), sent)).toEqual([]);
  await page.evaluate(() => handles.unlock("1234"));
  await page.waitForFunction(() => handles.scroller()?.querySelector("[data-bubble-row]"));
});
