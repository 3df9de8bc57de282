import type { Page } from "playwright-core";
import { afterAll, afterEach, beforeAll, expect, it } from "vitest";
import { type BrowserRun, openBrowser } from "../support/openBrowser.ts";
import { type PageServer, servePages } from "../support/servePages.ts";
import type { Handles } from "./screenPage.tsx";

declare const handles: Handles;

let server: PageServer;
let browser: BrowserRun;
let page: Page;

beforeAll(async () => {
  [server, browser] = await Promise.all([servePages(), openBrowser()]);
  page = await browser.newPage({ viewport: { width: 400, height: 800 } });
  await page.goto(server.address("test/chat/screen.html"));
  await page.waitForFunction(() => "handles" in window);
});

afterAll(async () => {
  await browser?.close();
  await server?.close();
});

afterEach(() => page.evaluate(() => handles.close()));

async function open(title: string): Promise<void> {
  await page.evaluate((name) => handles.open(name), title);
  await page.waitForFunction(() => handles.scroller()?.querySelector("[data-bubble-row]"));
  await page.waitForTimeout(400);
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
  await page.waitForTimeout(150);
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
  expect(after?.top).toBeCloseTo(before!.top, 0);
});

it("follows a new message only when the reader is at the end", async () => {
  await open("Oscar Nyström");
  await page.evaluate(() => handles.storm("Oscar Nyström", ["updateNewMessage"]));
  await page.waitForTimeout(400);
  expect(await distanceToEnd()).toBeLessThan(1);

  await wheel(-900);
  const before = await reading();
  await page.evaluate(() => handles.storm("Oscar Nyström", ["updateNewMessage"], 2));
  await page
    .getByText(/new message/)
    .last()
    .waitFor();
  expect(await reading()).toEqual(before);
  await page.getByRole("button", { name: /new message/ }).click();
  await expect.poll(distanceToEnd).toBeLessThan(1);
});

it("loads older pages under the reader's hand, and finds the way back", async () => {
  await open("Clara Hoffmann");
  const first = await page.evaluate(() => handles.scroller()!.scrollHeight);
  for (let turn = 0; turn < 25; turn++) await wheel(-1500);
  expect(await page.evaluate(() => handles.scroller()!.scrollHeight)).toBeGreaterThan(first + 5000);
  await page.getByRole("button", { name: "Go to the newest messages" }).click();
  await expect.poll(distanceToEnd).toBeLessThan(1);
});
