import type { Handles } from "../components/avatarsPage.tsx";
import { openBrowser } from "../support/openBrowser.ts";
import { servePages } from "../support/servePages.ts";
import { format, median, type Result } from "./Result.ts";

declare const handles: Handles;

const passes = 6;

/** A list of 1,000 avatars, scrolled down and up again and again. */
export default async function avatars(): Promise<Result[]> {
  const [server, browser] = await Promise.all([servePages(), openBrowser()]);
  try {
    const page = await browser.newPage({ viewport: { width: 360, height: 800 }, deviceScaleFactor: 2 });
    await page.goto(server.address("test/components/avatars.html"));
    await page.waitForFunction(() => "handles" in window);
    const session = await page.context().newCDPSession(page);

    const frames: number[] = [];
    const tasks: number[] = [];
    const heaps: number[] = [];
    for (let pass = 0; pass < passes; pass++) {
      const scrolled = await page.evaluate((isDown) => handles.scroll(isDown), pass % 2 === 0);
      frames.push(...scrolled.frames);
      tasks.push(...scrolled.tasks);
      await session.send("HeapProfiler.collectGarbage");
      heaps.push((await session.send("Runtime.getHeapUsage")).usedSize);
    }
    return [
      { what: "frame, median", value: format(median(frames), "ms") },
      { what: "longest frame", value: format(Math.max(...frames), "ms"), target: "under 50 ms" },
      {
        what: "frames over 50 ms",
        value: `${frames.filter((frame) => frame > 50).length} of ${frames.length}`,
        target: "none",
      },
      { what: "longest task of the page", value: format(Math.max(0, ...tasks), "ms"), target: "under 50 ms" },
      {
        what: "memory after each pass",
        value: heaps
          .map((heap) => `${(heap / 1024 / 1024).toFixed(1)}`)
          .join(", ")
          .concat(" MB"),
        target: "steady",
      },
    ];
  } finally {
    await browser.close();
    await server.close();
  }
}
