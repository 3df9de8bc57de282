// A list of 1,000 avatars is scrolled down and up again: how long its frames take, and whether memory grows.

import { openBrowser } from "../support/openBrowser.ts";
import { servePages } from "../support/servePages.ts";
import type { Handles } from "./avatarsPage.tsx";

declare const handles: Handles;

// React as users get it.
process.env.NODE_ENV = "production";
const [server, browser] = await Promise.all([servePages(), openBrowser()]);
try {
  const page = await browser.newPage({ viewport: { width: 360, height: 800 }, deviceScaleFactor: 2 });
  await page.goto(server.address("test/bench/avatars.html"));
  await page.waitForFunction(() => "handles" in window);
  const session = await page.context().newCDPSession(page);
  await session.send("Performance.enable");
  const busySeconds = async () => {
    const { metrics } = await session.send("Performance.getMetrics");
    return metrics.find(({ name }) => name === "TaskDuration")!.value;
  };

  for (let pass = 1; pass <= 6; pass++) {
    const before = await busySeconds();
    const frames = await page.evaluate((isDown) => handles.scroll(isDown), pass % 2 === 1);
    const busy = ((await busySeconds()) - before) * 1000;
    frames.sort((a, b) => a - b);
    await session.send("HeapProfiler.collectGarbage");
    const { usedSize } = await session.send("Runtime.getHeapUsage");
    const { nodes } = await session.send("Memory.getDOMCounters");
    console.log(
      `pass ${pass}: ${frames.length} frames, half within ${at(frames, 0.5)} ms, 99% within ${at(frames, 0.99)} ms, ` +
        `longest ${at(frames, 1)} ms (of work ${(busy / frames.length).toFixed(1)} ms); heap ${(usedSize / 1024 / 1024).toFixed(1)} MB, ${nodes} nodes`,
    );
  }
} finally {
  await browser.close();
  await server.close();
}

function at(sorted: readonly number[], share: number): string {
  return sorted[Math.min(sorted.length - 1, Math.floor(sorted.length * share))]!.toFixed(1);
}
