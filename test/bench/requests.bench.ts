import { spawnSync } from "node:child_process";
import { join } from "node:path";
import { openBrowser } from "../support/openBrowser.ts";
import { openWithScript } from "../support/openWithScript.ts";
import { runHost } from "../support/runHost.ts";
import { format, median, perSecond, type Result } from "./Result.ts";

const count = 100_000;
const atOnce = 5000;
const runs = 5;

declare const measure: (count: number, atOnce: number) => Promise<number>;

/** How many requests a second the library answers: to our page, and to a Node program with `tdl`. */
export default async function requests(): Promise<Result[]> {
  const host = await runHost({ simulator: null });
  const browser = await openBrowser();
  const page = await browser.newPage();
  await openWithScript(page, host.address, join(import.meta.dirname, "page/squares.ts"));
  await page.waitForFunction(() => "measure" in globalThis);

  const ours: number[] = [];
  const theirs: number[] = [];
  // In turns, so that whatever else the machine does meets both.
  for (let run = 0; run < runs; run += 1) {
    ours.push(perSecond(count, await page.evaluate((sizes) => measure(...sizes), [count, atOnce] as const)));
    theirs.push(perSecond(count, squaresWithTdl()));
  }
  await browser.close();
  await host.stop();
  return [
    { what: "from the page", value: format(median(ours), "answers/s") },
    { what: "by tdl in Node", value: format(median(theirs), "answers/s") },
    { what: "ratio", value: (median(ours) / median(theirs)).toFixed(1), target: "at least 5" },
  ];
}

function squaresWithTdl(): number {
  const script = join(import.meta.dirname, "squaresWithTdl.mjs");
  return Number(
    spawnSync(process.execPath, [script, String(count), String(atOnce)], { encoding: "utf8" }).stdout,
  );
}
