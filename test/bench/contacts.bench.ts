/*
 * Measures how fast the contacts and groups lists open and scroll, against a simulator that
 * answers without delay. For each list `measure` has openTab click and watch inside the page, and
 * counts the requests that LibraryTap saw meanwhile. The order matters: the contacts are opened
 * once right after loading, then again after a reload and a rest, and the scrolling at the end
 * takes the list that the last measurement left open.
 */
import type { Page } from "playwright-core";
import { LibraryTap } from "../support/LibraryTap.ts";
import { openBrowser } from "../support/openBrowser.ts";
import { runSetUpHost } from "../support/runSetUpHost.ts";
import { format, type Result } from "./Result.ts";

/** Nothing more is asked and nothing more changes. */
const quietMs = 500;

/** From then on the contacts are there, whoever wants to see them. */
const startMs = 4000;

/** The contacts tab of somebody who knows 5,000 people and is in 1,000 groups. */
export default async function contacts(): Promise<Result[]> {
  const browser = await openBrowser();
  const host = await runSetUpHost({}, { simulator: { chats: 3000, contacts: 5000, latency: 0 } });
  const page = await browser.newPage({ viewport: { width: 360, height: 800 } });
  const tap = await LibraryTap.install(page);
  const results: Result[] = [];
  const measure = async (when: string, tab: string, listName: string, atLeast: number, target?: string) => {
    // Only what comes after this position belongs to the tap: with 40 requests before and 46
    // after, the slice leaves six to be counted by type.
    const before = (await tap.sent()).length;
    // The function is sent to the page as text and can't see this module's constants, so even
    // quietMs has to be passed in.
    const { first, quiet, rows } = await page.evaluate(openTab, { tab, listName, atLeast, quietMs });
    const requests = new Map<string, number>();
    for (const type of (await tap.sent()).slice(before)) requests.set(type, (requests.get(type) ?? 0) + 1);
    const what = `${listName}${when}, ${rows.toLocaleString("en")} rows`;
    results.push(
      { what: `${what}, tap to first rows`, value: format(first, "ms"), target },
      { what: `${what}, tap to quiet`, value: format(quiet, "ms") },
      {
        what: `${what}, requests`,
        value: [...requests].map(([type, count]) => `${count} ${type}`).join(", "),
      },
    );
  };

  const chats = page.getByRole("option");
  await page.goto(host.address);
  await chats.nth(12).waitFor();
  await measure(" as soon as there are chats", "Contacts", "Friends", 5000);
  // Drops what the page had in memory, so that the second measurement of the same tab starts anew,
  // but with time to prepare.
  await page.reload();
  await chats.nth(12).waitFor();
  await page.waitForTimeout(startMs);
  await measure("", "Contacts", "Friends", 5000, "under 100 ms");
  await measure("", "Group chat", "Group chat", 900, "under 100 ms");
  results.push({
    what: "longest frame from top to end",
    value: format(await scroll(page), "ms"),
    target: "under 50 ms",
  });
  await browser.close();
  await host.stop();
  return results;
}

/** Runs in the page. */
async function openTab(options: { tab: string; listName: string; atLeast: number; quietMs: number }) {
  // The timeout inside the frame callback resolves after that frame's callbacks, so the count that
  // follows sees what they have put in the page.
  const nextFrame = () => new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
  const rowCount = () => {
    const list = document.querySelector(`[role="listbox"][aria-label="${options.listName}"]`);
    // aria-setsize gives the length of the whole list, however few rows are in the document. No
    // list, no row or no such attribute counts as 0.
    return Number(list?.querySelector('[role="option"]')?.getAttribute("aria-setsize") ?? 0);
  };
  const tabs = [...document.querySelectorAll<HTMLElement>("button")];
  const began = performance.now();
  // Takes the last button in document order whose text contains the name, and throws if there is
  // none.
  tabs.findLast((each) => each.textContent?.includes(options.tab))!.click();
  while (rowCount() === 0) await nextFrame();
  const first = performance.now() - began;
  let rows = rowCount();
  // The moment of the last change, not the end of the wait: if rows last change at 420 ms, the
  // loop runs on to about 920 ms and 420 is returned.
  let quiet = first;
  // A slow answer is no quiet: the rows must be there first.
  while (rows < options.atLeast || performance.now() - began - quiet < options.quietMs) {
    await nextFrame();
    if (rowCount() === rows) continue;
    rows = rowCount();
    quiet = performance.now() - began;
  }
  return { first, quiet, rows };
}

/** The longest frame, in milliseconds, on the way through the open tab's list. */
function scroll(page: Page): Promise<number> {
  return page.evaluate(async () => {
    const lists = [...document.querySelectorAll<HTMLElement>('[role="listbox"]')];
    let scroller = lists.at(-1)!;
    // The list need not scroll itself; the nearest ancestor with overflow "auto" is the one to
    // move.
    while (getComputedStyle(scroller).overflowY !== "auto") scroller = scroller.parentElement!;
    const length = scroller.scrollHeight - scroller.clientHeight;
    const began = performance.now();
    let longest = 0;
    let last = began;
    for (let progress = 0; progress < 1; ) {
      await new Promise((resolve) => requestAnimationFrame(resolve));
      const now = performance.now();
      longest = Math.max(longest, now - last);
      last = now;
      // The position follows the clock and not the number of frames: at 1,500 ms it is half way,
      // and a slow frame is followed by a longer jump. The limit of 1 makes it end exactly at the
      // bottom.
      progress = Math.min(1, (now - began) / 3000);
      scroller.scrollTop = length * progress;
    }
    return longest;
  });
}
