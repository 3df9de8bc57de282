import type { Page } from "playwright-core";
import { LibraryTap } from "../support/LibraryTap.ts";
import { openBrowser } from "../support/openBrowser.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";
import { format, median, type Result } from "./Result.ts";

const slowness = 4;
const chats = 8;
const turns = 60;
const storm = { updates: 400, perSecond: 20, kinds: ["updateNewMessage"] } as const;

/** Chats that are opened and scrolled through on an old machine, while nothing else happens and while others write. */
export default async function slowProcessor(): Promise<Result[]> {
  const browser = await openBrowser();
  const host = await runSetUpHost({}, { simulator: { latency: 0, history: 3000, storm } });
  const page = await browser.newPage({ viewport: { width: 1100, height: 800 } });
  const session = await page.context().newCDPSession(page);
  await session.send("Emulation.setCPUThrottlingRate", { rate: slowness });
  const tap = await LibraryTap.install(page);
  await page.addInitScript(watchTasks);
  await page.goto(host.address);
  const rows = page.getByRole("option");
  await rows.nth(chats).waitFor();
  const openings: number[] = [];
  for (let row = 0; row < chats; row++) {
    openings.push(await page.evaluate(openChat, row));
    await page.waitForTimeout(500);
  }
  await rows.first().click();
  const quiet = await scroll(page);
  void tap.ask({ "@type": "testGetDifference" }).catch(() => {});
  const busy = await scroll(page);
  await browser.close();
  await host.stop();
  const tell = (what: string, tasks: readonly number[]): Result => ({
    what: `tasks over 100 ms while scrolling, ${what}`,
    value: `${tasks.filter((ms) => ms > 100).length}, the longest ${format(Math.max(0, ...tasks), "ms")}`,
    target: "0",
  });
  return [
    { what: "tap to the first chat's messages", value: format(openings[0]!, "ms"), target: "under 500 ms" },
    { what: "to those of the next ones", value: format(median(openings.slice(1)), "ms") },
    tell("nothing else happens", quiet),
    tell("20 new messages a second", busy),
  ];
}

/** Up and down again with the wheel; gives the milliseconds of each long task. */
async function scroll(page: Page): Promise<number[]> {
  await page.mouse.move(800, 400);
  await page.evaluate("longTasks.length = 0");
  for (let turn = 0; turn < turns; turn++) {
    await page.mouse.wheel(0, turn < turns / 2 ? -400 : 400);
    await page.waitForTimeout(60);
  }
  return page.evaluate("longTasks");
}

/** Runs in the page. */
function watchTasks(): void {
  const longTasks: number[] = [];
  Object.assign(window, { longTasks });
  new PerformanceObserver((tasks) => {
    for (const { duration } of tasks.getEntries()) longTasks.push(duration);
  }).observe({ type: "longtask" });
}

/** Runs in the page: the milliseconds from a click on a chat to the frame with its messages. */
async function openChat(row: number): Promise<number> {
  const nextFrame = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
  const shown = () => document.querySelector("main article:not([data-covered] *)");
  const before = shown();
  const start = performance.now();
  document.querySelectorAll<HTMLElement>('[role="option"]')[row]!.click();
  while (!shown() || shown() === before) await nextFrame();
  return performance.now() - start;
}
