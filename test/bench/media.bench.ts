/*
 * Measures a chat's photo grid and the full-screen viewer. The grid's numbers come from a script
 * that measureInPage runs in a browser of its own; the viewer is steered from here, on a static
 * test page. For the viewer it compares the memory of all browser processes at the first photo and
 * after 50 more. It reads that from `/proc`, so it needs Linux and a browser on the same machine.
 */
import { readFileSync } from "node:fs";
import type { Page } from "playwright-core";
import { openBrowser } from "../support/openBrowser.ts";
import { servePages } from "../support/servePages.ts";
import { measureInPage } from "./measureInPage.ts";
import type { Media } from "./page/measureMedia.tsx";
import { format, type Result } from "./Result.ts";

const photos = 10_000;
const viewerPages = 50;

/** The media of a chat in which people only ever sent photos, and the viewer on large ones. */
export default async function media(): Promise<Result[]> {
  // Twenty downloads that tell of themselves twenty times a second.
  const storm = { updates: 2000, perSecond: 400, kinds: ["updateFile"] };
  const found = await measureInPage<Media>("media.ts", { simulator: { photos, latency: 100, storm } });
  // With fewer pictures the times below would be for less work and look too good, so the run fails
  // instead.
  if (found.pictures < photos) throw new Error(`Only ${found.pictures} pictures came`);
  const results: Result[] = [];
  const tell = (what: string, value: string, target?: string) => results.push({ what, value, target });
  const { downloads, loading, scrolling } = found;
  tell(
    `longest frame of the grid during 20 downloads, ${downloads.updates} updates`,
    format(downloads.longestFrame, "ms"),
    "under 50 ms",
  );
  for (const [what, pass] of [
    ["while pages load", loading],
    ["back to the top", scrolling],
  ] as const)
    tell(
      `${format(photos, "pictures")}, ${what}`,
      `${pass.longTasks} tasks and ${pass.longFrames} frames over 50 ms in ${pass.seconds.toFixed(0)} s, the longest ${format(pass.longestFrame, "ms")}`,
    );
  tell("elements in the document at most", format(found.mostNodes, ""));
  results.push(...(await viewer()));
  return results;
}

async function viewer(): Promise<Result[]> {
  const server = await servePages();
  const browser = await openBrowser();
  const page = await browser.newPage();
  // One more than the steps, because the first photo is the starting point: 50 presses lead from 1
  // to 51.
  await page.goto(server.address(`test/media/images.html?count=${viewerPages + 1}&width=4000`));
  await page.waitForFunction(() => "handles" in window);
  // Without `exact` this would also match "Sample 10" and others that begin alike.
  await page.getByAltText("Sample 1", { exact: true }).click();
  // Waits for the counter and for the image on the current page, so that the next key comes only
  // when this photo is there.
  const drawn = async (place: number) => {
    await page.getByText(`${place} / ${viewerPages + 1}`, { exact: true }).waitFor();
    await page.locator("[data-image-page=current]").getByRole("img", { name: "Image" }).waitFor();
  };
  await drawn(1);
  const before = await memoryOf(page);
  for (let place = 1; place <= viewerPages; place++) {
    await page.keyboard.press("ArrowRight");
    await drawn(place + 1);
  }
  const after = await memoryOf(page);
  await browser.close();
  await server.close();
  // What the strip below had decoded goes meanwhile, so it can also be less.
  const what = `memory of the whole browser at the first and after ${viewerPages} photos of 12 megapixels`;
  return [{ what, value: `${format(before, "MB")}, ${format(after, "MB")}`, target: "at most 200 MB more" }];
}

/** Megabytes of all the browser's processes, once that stands still; what they share counts once. */
async function memoryOf(page: Page): Promise<number> {
  const own = await page.context().newCDPSession(page);
  // Process information belongs to the whole browser and needs a session with it; the garbage
  // collection goes to the page's own.
  const session = await page.context().browser()!.newBrowserCDPSession();
  // The first difference is infinite, so there are at least two readings. From 412, 405 and 403 MB
  // the third is less than 3 from the second, and 405 is returned. If it never settles, the
  // twentieth reading counts.
  let last = Number.POSITIVE_INFINITY;
  for (let turn = 0; turn < 20; turn++) {
    await own.send("HeapProfiler.collectGarbage");
    await page.waitForTimeout(1500);
    const { processInfo } = await session.send("SystemInfo.getProcessInfo");
    const now = processInfo.reduce((sum, { id }) => sum + sizeOf(id), 0);
    if (Math.abs(now - last) < 3) break;
    last = now;
  }
  await session.detach();
  await own.detach();
  return last;
}

function sizeOf(processId: number): number {
  // Pss divides each shared page among the processes that use it, so the sum over all of them
  // doesn't count it twice.
  const sums = readFileSync(`/proc/${processId}/smaps_rollup`, "utf8");
  // The start of the line and the colon keep out fields with longer names, such as SwapPss. The
  // value is in kilobytes: 204,800 become 200.
  return Number(/^Pss:\s+(\d+)/m.exec(sums)?.[1]) / 1024;
}
