/*
 * Puts 120 moving stickers on a test page and measures how evenly the page draws them and how much
 * of its main thread that takes. The numbers are taken after the page has counted 120 events, so
 * the setup before that stays out of them. Frames, paints and long tasks come from the page's own
 * measurement, while the load is the difference between two readings of the browser's counts
 * around it.
 */
import type { Handles } from "../chat/stickersPage.tsx";
import { openBrowser } from "../support/openBrowser.ts";
import { servePages } from "../support/servePages.ts";
import { format, median, type Result } from "./Result.ts";
import { readMetrics } from "./readMetrics.ts";

declare const handles: Handles;

const seconds = 5;

/** 100 custom emoji and 20 animated stickers, all different, moving on one screen. */
export default async function stickers(): Promise<Result[]> {
  const [server, browser] = await Promise.all([servePages(), openBrowser()]);
  try {
    const page = await browser.newPage({ viewport: { width: 1280, height: 800 } });
    await page.goto(server.address("test/chat/stickers.html"));
    await page.waitForFunction(() => "handles" in window);
    await page.evaluate(() =>
      handles.show([
        ...Array.from({ length: 100 }, (_, index) => ({ sticker: index + 1, side: 32, frameRate: 30 })),
        ...Array.from({ length: 20 }, (_, index) => ({ sticker: index + 101, side: 120 })),
      ]),
    );
    await page.waitForFunction(() => handles.events.length === 120);
    const session = await page.context().newCDPSession(page);
    // Has to come before the first reading, since `busy` relies on the count being there.
    await session.send("Performance.enable");
    const busy = async () => (await readMetrics(session))("TaskDuration");
    const before = await busy();
    const { paints, frames, tasks } = await page.evaluate((time) => handles.measure(time), seconds * 1000);
    // The count is in seconds: 2 seconds of tasks within the 5 measured give 0.4, reported as 40
    // %.
    const load = ((await busy()) - before) / seconds;
    return [
      { what: "frame, median", value: format(median(frames), "ms") },
      { what: "longest frame", value: format(Math.max(...frames), "ms"), target: "under 50 ms" },
      { what: "longest task of the page", value: format(Math.max(0, ...tasks), "ms"), target: "under 50 ms" },
      { what: "the page's thread is busy", value: format(load * 100, "%") },
      { what: "pictures painted a second", value: format(paints / seconds, "") },
    ];
  } finally {
    await browser.close();
    await server.close();
  }
}
