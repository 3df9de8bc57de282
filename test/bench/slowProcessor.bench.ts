import type { CDPSession, Page } from "playwright-core";
import { LibraryTap } from "../support/LibraryTap.ts";
import { openBrowser } from "../support/openBrowser.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";
import { format, median, type Result } from "./Result.ts";
import { readMetrics } from "./readMetrics.ts";

const slowness = 4;
const runs = 3;
const chats = 8;
const turns = 60;
const storm = { updates: 400, perSecond: 20, kinds: ["updateNewMessage"] } as const;

interface Scrolling {
  /** Milliseconds of each task that the browser calls long. */
  readonly longTasks: readonly number[];
  readonly work: number;
}

interface Run {
  /** Milliseconds from the tap to the messages, chat by chat. */
  readonly openings: readonly number[];
  readonly openingWork: readonly number[];
  readonly quiet: Scrolling;
  readonly busy: Scrolling;
}

/** Chats that are opened and scrolled through on an old machine, while nothing else happens and while others write. */
export default async function slowProcessor(): Promise<Result[]> {
  const measured: Run[] = [];
  for (let count = 0; count < runs; count++) measured.push(await run());
  const tell = (what: string, value: (run: Run) => number, target?: string): Result => ({
    what,
    value: format(median(measured.map(value)), "ms"),
    target,
  });
  const tellScrolling = (when: string, of: (run: Run) => Scrolling): Result[] => {
    const slow = measured.map((one) => of(one).longTasks.filter((ms) => ms > 100).length);
    return [
      { what: `tasks over 100 ms while scrolling, ${when}`, value: `${median(slow)}`, target: "0" },
      tell("the longest one", (one) => Math.max(0, ...of(one).longTasks)),
      tell("the page's work meanwhile", (one) => of(one).work),
    ];
  };
  return [
    tell("tap to the first chat's messages", ({ openings }) => openings[0]!, "under 500 ms"),
    tell("the page's work for it", ({ openingWork }) => openingWork[0]!),
    tell("tap to those of the next ones", ({ openings }) => median(openings.slice(1))),
    tell("the page's work for each", ({ openingWork }) => median(openingWork.slice(1))),
    ...tellScrolling("nothing else happens", ({ quiet }) => quiet),
    ...tellScrolling("20 new messages a second", ({ busy }) => busy),
  ];
}

async function run(): Promise<Run> {
  const browser = await openBrowser();
  const host = await runSetUpHost({}, { simulator: { latency: 0, history: 3000, storm } });
  const page = await browser.newPage({ viewport: { width: 1100, height: 800 } });
  const session = await page.context().newCDPSession(page);
  await session.send("Emulation.setCPUThrottlingRate", { rate: slowness });
  // What else the machine does has no part in it.
  await session.send("Performance.enable", { timeDomain: "threadTicks" });
  const tap = await LibraryTap.install(page);
  await page.addInitScript(watchTasks);
  await page.goto(host.address);
  await page.getByRole("option").nth(chats).waitFor();
  // Nobody taps before they have found their chat.
  await page.waitForTimeout(3000);

  const openings: number[] = [];
  const openingWork: number[] = [];
  for (let row = 0; row < chats; row++) {
    const before = await workOf(session);
    openings.push(await page.evaluate(openChat, row));
    await page.waitForTimeout(1000);
    openingWork.push((await workOf(session)) - before);
  }
  await page.evaluate(openChat, 0);
  await page.waitForTimeout(1000);
  const quiet = await scroll(page, session);
  void tap.ask({ "@type": "testGetDifference" }).catch(() => {});
  const busy = await scroll(page, session);
  await browser.close();
  await host.stop();
  return { openings, openingWork, quiet, busy };
}

/** Milliseconds that the page's main thread has worked so far. */
async function workOf(session: CDPSession): Promise<number> {
  return (await readMetrics(session))("TaskDuration") * 1000;
}

/** Up and down again with the wheel. */
async function scroll(page: Page, session: CDPSession): Promise<Scrolling> {
  await page.mouse.move(800, 400);
  await page.evaluate("longTasks.length = 0");
  const before = await workOf(session);
  for (let turn = 0; turn < turns; turn++) {
    await page.mouse.wheel(0, turn < turns / 2 ? -400 : 400);
    await page.waitForTimeout(60);
  }
  const work = (await workOf(session)) - before;
  // The browser tells of the last ones later.
  await page.waitForTimeout(200);
  return { longTasks: await page.evaluate("longTasks"), work };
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
