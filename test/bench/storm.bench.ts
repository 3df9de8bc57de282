import { join } from "node:path";
import { openBrowser } from "../support/openBrowser.ts";
import { openWithScript } from "../support/openWithScript.ts";
import { runHost } from "../support/runHost.ts";
import type { Storm } from "./page/storm.ts";
import { format, median, type Result } from "./Result.ts";

const count = 20_000;
const runs = 3;

declare const storm: () => Promise<Storm>;

/** What a large account sends at its start: when the last of it arrives, and how long the page is blocked. */
export default async function largeAccountStarts(): Promise<Result[]> {
  const host = await runHost({ simulator: { chats: 2_000, storm: { updates: count } } });
  const browser = await openBrowser();
  const page = await browser.newPage();
  await openWithScript(page, host.address, join(import.meta.dirname, "page/storm.ts"));
  await page.waitForFunction(() => "storm" in globalThis);

  const found: Storm[] = [];
  for (let run = 0; run < runs; run += 1) found.push(await page.evaluate(() => storm()));
  await browser.close();
  await host.stop();
  return [
    // Some updates bring others with them, of unread counts for example.
    { what: "updates", value: median(found.map(({ updates }) => updates)).toLocaleString("en") },
    {
      what: "from the first to the last",
      value: format(median(found.map(({ milliseconds }) => milliseconds)), "ms"),
    },
    {
      what: "longest block of the page",
      value: format(median(found.map(({ longestBlock }) => longestBlock)), "ms"),
      target: "under 50 ms",
    },
  ];
}
