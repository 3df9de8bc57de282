import type { Page } from "playwright-core";
import { sha256Hex } from "../../src/base/sha256Hex.ts";
import { LibraryTap } from "../support/LibraryTap.ts";
import { openBrowser } from "../support/openBrowser.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";
import { format, type Result } from "./Result.ts";
import { readMetrics } from "./readMetrics.ts";

const messages = 1000;
const pin = "1234";
const lock = { "zelk.appLock.enabled": true, "zelk.appLock.pinHash": sha256Hex(pin) };

/** What messages cost that arrive one by one: before somebody's eyes, and while nobody looks at the program. */
export default async function arrivals(): Promise<Result[]> {
  return [
    ...(await costOf("seen", {}, async () => {})),
    ...(await costOf("in a hidden window", {}, hide)),
    ...(await costOf("locked", lock, hide)),
  ];
}

async function costOf(
  state: string,
  preferences: Readonly<Record<string, unknown>>,
  leave: (page: Page) => Promise<void>,
): Promise<Result[]> {
  const storm = { updates: messages, perSecond: 100, kinds: ["updateNewMessage"] };
  const browser = await openBrowser();
  const host = await runSetUpHost(preferences, { simulator: { latency: 0, storm } });
  const page = await browser.newPage({ viewport: { width: 1100, height: 800 } });
  const tap = await LibraryTap.install(page);
  await page.goto(host.address);
  if (preferences === lock) {
    await page.getByRole("heading", { name: "Enter PIN" }).waitFor();
    await page.keyboard.type(pin);
  }
  await page.getByRole("option").nth(9).waitFor();
  const arrive = async () => {
    await tap.ask({ "@type": "testGetDifference" });
    // What is put off to a quiet moment counts, too.
    await page.waitForTimeout(1000);
  };
  const work = await watchWork(page);
  // The first ones make the code quick.
  await arrive();
  await leave(page);
  const before = await work();
  await arrive();
  const after = await work();
  await browser.close();
  await host.stop();
  const what = `${format(messages, "messages")}, ${state}`;
  return [
    { what: `${what}: work of the page's thread`, value: format(after.page - before.page, "ms") },
    { what: `${what}: of the whole browser`, value: format(after.browser - before.browser, "ms") },
  ];
}

/** Gives the milliseconds of work so far. */
async function watchWork(page: Page): Promise<() => Promise<{ page: number; browser: number }>> {
  const session = await page.context().newCDPSession(page);
  await session.send("Performance.enable");
  const browser = await page.context().browser()!.newBrowserCDPSession();
  return async () => {
    const metric = await readMetrics(session);
    const { processInfo } = await browser.send("SystemInfo.getProcessInfo");
    return {
      page: metric("TaskDuration") * 1000,
      browser: processInfo.reduce((sum, { cpuTime }) => sum + cpuTime, 0) * 1000,
    };
  };
}

/** As far as the program can tell, the window is put away: no frame comes any more. */
function hide(page: Page): Promise<void> {
  return page.evaluate(() => {
    Object.defineProperty(document, "visibilityState", { value: "hidden" });
    document.hasFocus = () => false;
    window.requestAnimationFrame = () => 0;
    document.dispatchEvent(new Event("visibilitychange"));
  });
}
