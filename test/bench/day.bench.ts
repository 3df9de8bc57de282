/*
 * Finds out what stays in memory for each chat that is opened, and how much script runs while the
 * program is left alone. It clicks through the first ten chats again and again, reads the
 * browser's counters before and after, and then reads them around a rest of 20 seconds. All
 * readings go through one debugging session, on which the metrics must be enabled first.
 */
import type { CDPSession } from "playwright-core";
import { openBrowser } from "../support/openBrowser.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";
import { format, type Result } from "./Result.ts";
import { readMetrics } from "./readMetrics.ts";

const rounds = 6;
const chats = 10;
const pauseMs = 400;
const restSeconds = 20;

/** What a program that is open all day gathers, and what it does while nothing happens. */
export default async function day(): Promise<Result[]> {
  const browser = await openBrowser();
  const host = await runSetUpHost({}, { simulator: { latency: 0 } });
  const page = await browser.newPage({ viewport: { width: 1100, height: 800 } });
  await page.goto(host.address);
  const rows = page.getByRole("option");
  // Counted from 0, so this waits for the eleventh row; the ten that are clicked are there by
  // then.
  await rows.nth(chats).waitFor();
  const session = await page.context().newCDPSession(page);
  await session.send("Performance.enable");

  const openAll = async () => {
    for (let row = 0; row < chats; row++) {
      await rows.nth(row).click();
      await page.waitForTimeout(pauseMs);
    }
  };
  // The first rounds load what is kept on purpose, and make the code quick.
  for (let round = 0; round < 3; round++) await openAll();
  const before = await read(session);
  for (let round = 0; round < rounds; round++) await openAll();
  const after = await read(session);
  // Growth for each single opening: 6 rounds of 10 chats are 60, so 120 more elements would read
  // as 2.0.
  const stays = (name: string) => (after(name) - before(name)) / (rounds * chats);

  // A new starting point, so that the script time of the clicks above stays out of the rest. The
  // counter is in seconds, hence the factor 1,000 below.
  const start = await read(session);
  await page.waitForTimeout(restSeconds * 1000);
  const end = await read(session);
  await browser.close();
  await host.stop();
  return [
    { what: "kept of each opened chat, elements", value: stays("Nodes").toFixed(1), target: "about 0" },
    { what: "listeners", value: stays("JSEventListeners").toFixed(1), target: "about 0" },
    { what: "memory", value: format(stays("JSHeapUsedSize") / 1000, "KB"), target: "under 50 KB" },
    {
      what: `scripts in ${restSeconds} s in which nothing happens`,
      value: format((end("ScriptDuration") - start("ScriptDuration")) * 1000, "ms"),
    },
  ];
}

/** The browser's own counts, once it has thrown away what nobody holds. */
async function read(session: CDPSession): Promise<(name: string) => number> {
  // Twice, since a second pass can free what was let go only during the first; otherwise that
  // would count as kept.
  await session.send("HeapProfiler.collectGarbage");
  await session.send("HeapProfiler.collectGarbage");
  return readMetrics(session);
}
