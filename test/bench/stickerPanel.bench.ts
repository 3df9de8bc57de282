import type { Page } from "playwright-core";
import { openBrowser } from "../support/openBrowser.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";
import { format, median, type Result } from "./Result.ts";

declare const opened: { readonly usable: number; readonly moving: number; readonly tasks: readonly number[] };

const count = 500;
const times = 9;

/**
 * The sticker panel of somebody with 200 recent stickers, a set of 500 and fifty of a hundred, all of them moving. The
 * tasks are a little longer than people's, since the browser reports all that comes from the library.
 */
export default async function stickerPanel(): Promise<Result[]> {
  const host = await runSetUpHost({}, { simulator: { history: 2000, stickers: count, stickerSets: 50 } });
  const browser = await openBrowser();
  try {
    const page = await browser.newPage({ viewport: { width: 390, height: 844 } });
    await page.goto(host.address);
    await page.getByRole("option").filter({ hasText: "Ben Okafor" }).first().click();
    const first = await open(page);
    const later: (typeof first)[] = [];
    for (let time = 0; time < times; time++) later.push(await open(page));
    await page.getByRole("button", { name: "Sticker", exact: true }).click();
    const frames = await scroll(page);
    const longest = Math.max(0, ...[first, ...later].flatMap(({ tasks }) => tasks));
    return [
      { what: "from the first tap until a sticker can be tapped", value: format(first.usable, "ms") },
      { what: "until the first one moves", value: format(first.moving, "ms") },
      {
        what: "from later taps until a sticker can be tapped, median",
        value: format(median(later.map(({ usable }) => usable)), "ms"),
        target: "under 100 ms",
      },
      { what: "longest task while it opens", value: format(longest, "ms"), target: "under 50 ms" },
      { what: "longest frame while all are scrolled by", value: format(Math.max(...frames), "ms") },
    ];
  } finally {
    await browser.close();
    await host.stop();
  }
}

async function open(page: Page): Promise<typeof opened> {
  const button = page.getByRole("button", { name: "Sticker", exact: true });
  await page.evaluate(watchOpening);
  await button.click();
  await page.waitForFunction(() => "opened" in window);
  const result = await page.evaluate(() => opened);
  await button.click();
  await page.waitForTimeout(300);
  return result;
}

/** Runs in the page: from the next click on it looks at each frame for stickers, and for one with a picture. */
function watchOpening(): void {
  Reflect.deleteProperty(globalThis, "opened");
  const tasks: number[] = [];
  const observer = new PerformanceObserver((list) => {
    for (const { duration } of list.getEntries()) tasks.push(duration);
  });
  observer.observe({ type: "longtask" });
  const begin = ({ timeStamp }: Event) => {
    let usable = 0;
    const look = () => {
      const now = performance.now() - timeStamp;
      const canvas = document.querySelector<HTMLCanvasElement>("[data-cell] canvas");
      if (canvas) usable ||= now;
      // A canvas gets its true size with its first picture.
      const isDrawn = canvas && canvas.width !== 300;
      if (!isDrawn) return requestAnimationFrame(look);
      // Long tasks are told a little later.
      return setTimeout(() => {
        observer.disconnect();
        Object.assign(globalThis, { opened: { usable, moving: now, tasks } });
      }, 200);
    };
    requestAnimationFrame(look);
  };
  addEventListener("click", begin, { once: true, capture: true });
}

async function scroll(page: Page): Promise<number[]> {
  await page.locator("[data-cell]").first().waitFor();
  return page.evaluate(async () => {
    const scroller = document.querySelector("[data-cell]")!.closest<HTMLElement>("[class*=scroller]")!;
    const frames: number[] = [];
    const nextFrame = () => new Promise<number>((resolve) => requestAnimationFrame(resolve));
    let last = await nextFrame();
    while (scroller.scrollTop + scroller.clientHeight < scroller.scrollHeight - 1) {
      scroller.scrollTop += 60;
      const now = await nextFrame();
      frames.push(now - last);
      last = now;
    }
    return frames;
  });
}
