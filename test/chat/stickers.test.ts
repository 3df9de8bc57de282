/*
 * Drives a real browser page through Playwright to check when stickers are painted, when they rest
 * and how they fail. The grouped tests share one page, which is loaded afresh before each of them;
 * they put stickers on it through its global `handles`, wait for its events, then count paints.
 * The last test starts a host of its own and looks for moving stickers in the running program,
 * collecting console complaints on the way.
 */
import type { Page } from "playwright-core";
import { beforeAll, beforeEach, describe, expect, it } from "vitest";
import { openPage } from "../support/openPage.ts";
import { pageAddress } from "../support/pageAddress.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";
import type { Handles } from "./stickersPage.tsx";

/**
 * Exists only in the browser, so it may be used only inside functions handed to the page, which
 * can't see this file's variables: values must go in as arguments.
 */
declare const handles: Handles;

describe("animated stickers", () => {
  let page: Page;
  beforeAll(async () => {
    page = await openPage();
  });
  beforeEach(async () => {
    // Emulation outlasts a navigation, so a test that asked for less motion would otherwise affect
    // the next.
    await page.emulateMedia({ reducedMotion: "no-preference" });
    await page.goto(pageAddress("test/chat/stickers.html"));
    await page.waitForFunction(() => "handles" in window);
  });

  // The count must match exactly and runs on over several `show` calls until the page is reloaded.
  const ready = (count: number) => page.waitForFunction((all) => handles.events.length === all, count);
  const paintsNow = () => page.evaluate(async () => (await handles.measure(400)).paints);

  it("move while they can be seen, and only then", async () => {
    await page.evaluate(() => handles.show([{ sticker: 1, side: 120 }]));
    await ready(1);
    await expect.poll(paintsNow).toBeGreaterThan(2);
    const setCovered = (isCovered: boolean) =>
      page.evaluate((inert) => {
        document.getElementById("cover")!.inert = inert;
      }, isCovered);
    await setCovered(true);
    // Polled, as a measurement begun just after the change may still include earlier paints.
    await expect.poll(paintsNow).toBe(0);
    await setCovered(false);
    await expect.poll(paintsNow).toBeGreaterThan(2);
  });

  it("rest while the window hasn't the focus, and when they are meant to be still", async () => {
    await page.evaluate(() => handles.show([{ sticker: 1, side: 120 }]));
    await ready(1);
    const setFocus = (hasFocus: boolean) =>
      page.evaluate((has) => {
        // Both are replaced together: the event announces the change, and whoever asks the
        // document then gets the same answer.
        document.hasFocus = () => has;
        window.dispatchEvent(new Event(has ? "focus" : "blur"));
      }, hasFocus);
    await setFocus(false);
    await expect.poll(paintsNow).toBe(0);
    // One that comes now shows its first picture.
    await page.evaluate(() => handles.show([1, 2].map((sticker) => ({ sticker, side: 120 }))));
    // Two, not three: sticker 1 was already there and doesn't report again.
    await ready(2);
    await setFocus(true);
    await expect.poll(paintsNow).toBeGreaterThan(2);

    // The window has the focus here, so the rest that follows comes from the frame rate of 0.
    await page.evaluate(() => handles.show([{ sticker: 3, side: 20, frameRate: 0 }]));
    await ready(3);
    await expect.poll(paintsNow).toBe(0);
  });

  it("below the edge of the screen aren't even opened", async () => {
    // Eight of 700 make a column 5600 high, of which only the first two are expected to open.
    const column = Array.from({ length: 8 }, (_, index) => ({ sticker: index + 1, side: 700 }));
    await page.evaluate((stickers) => handles.show(stickers), column);
    await ready(2);
    // Gives a third sticker time to report wrongly before the list is read.
    await page.waitForTimeout(300);
    expect(await page.evaluate(() => handles.events.sort())).toEqual(["ready 1", "ready 2"]);
  });

  it("show their first picture to those who want less motion", async () => {
    await page.emulateMedia({ reducedMotion: "reduce" });
    await page.evaluate(() => handles.show([{ sticker: 1, side: 120 }]));
    await ready(1);
    // Asked once, not polled: there must be no paints from the start.
    expect(await paintsNow()).toBe(0);
    await page.emulateMedia({ reducedMotion: "no-preference" });
    await expect.poll(paintsNow).toBeGreaterThan(2);
  });

  it("take the colour of the text around them when they are drawn in one colour", async () => {
    await page.evaluate(() => handles.show([{ sticker: 2, side: 120, isTinted: true }]));
    await ready(1);
    const colours = await page.locator("canvas").evaluate((canvas: HTMLCanvasElement) => {
      const { data } = canvas.getContext("2d")!.getImageData(0, 0, canvas.width, canvas.height);
      // Four bytes make a pixel, so pixel 2 is bytes 8 to 11. Partly transparent pixels are left
      // out below, as their colour may be rounded; a blank canvas gives an empty list and fails.
      const opaque = Array.from({ length: data.length / 4 }, (_, at) => [...data.slice(at * 4, at * 4 + 4)]);
      return [...new Set(opaque.filter(([, , , alpha]) => alpha === 255).map(String))];
    });
    expect(colours).toEqual(["255,0,0,255"]);
  });

  it.each([
    ["broken", 0],
    ["too much for the processor", -1],
    ["so after a while", -2],
    ["too much for the memory", -3],
  ])("give way when one is %s, which doesn't stop the others", async (_, number) => {
    const show = (stickers: number[]) =>
      page.evaluate((all) => handles.show(all.map((sticker) => ({ sticker, side: 120 }))), stickers);
    let workers = 0;
    page.on("worker", () => workers++);
    // The failing one stands between two good ones, so two canvases must remain.
    await show([1, number, 1]);
    await expect.poll(() => page.locator("canvas").count()).toBe(2);
    await expect.poll(paintsNow).toBeGreaterThan(2);
    // It isn't tried again, and those that come later play.
    await show([]);
    // Taken after the failure, so workers started up to then are allowed, but none for the second
    // showing.
    const needed = workers;
    await show([number, 2]);
    await expect.poll(() => page.locator("canvas").count()).toBe(1);
    await expect.poll(paintsNow).toBeGreaterThan(2);
    expect(workers).toBe(needed);
  });
});

it("the program plays stickers of all kinds within its security policy", async () => {
  const host = await runSetUpHost();
  const page = await openPage({ locale: "en" });
  const complaints: string[] = [];
  // Listens before the page is opened, so that complaints during loading count too.
  page.on("console", (message) => {
    if (["error", "warning"].includes(message.type())) complaints.push(message.text());
  });
  await page.goto(host.address);
  const chat = page.getByText("Scrapbook");
  await page.mouse.move(200, 500);
  await scrollTo(page, 300, () => chat.count());
  await chat.first().click();
  // The wheel scrolls what lies under the pointer, so it moves before the search goes on, now
  // upwards.
  await page.mouse.move(800, 400);
  const vector = page.locator("button canvas");
  const video = page.locator("button video");
  // The product stays 0 until both kinds are present.
  await scrollTo(page, -300, async () => (await vector.count()) * (await video.count()));
  const drawn = () => vector.first().evaluate((canvas: HTMLCanvasElement) => canvas.toDataURL());
  const first = await drawn();
  await expect.poll(drawn).not.toBe(first);
  await expect
    .poll(() => video.first().evaluate((element: HTMLVideoElement) => element.currentTime))
    .toBeGreaterThan(0);
  expect(complaints).toEqual([]);
});

/**
 * Looks before each turn of the wheel, and gives up silently after 80; the caller's next step on
 * the element then fails instead.
 */
async function scrollTo(page: Page, step: number, isThere: () => Promise<number>): Promise<void> {
  for (let tries = 0; tries < 80 && !(await isThere()); tries += 1) {
    await page.mouse.wheel(0, step);
    await page.waitForTimeout(100);
  }
}
