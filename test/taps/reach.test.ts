import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import type { PageName } from "../../src/navigation/Pages.ts";
import { everyPage, openAlone, rest, scrollOn } from "../chats/everyPage.ts";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { stolenTaps } from "../walker/inPage.ts";

declare const program: Program;

/** Everything that a page shows, from its top to its end, on which a tap would go astray. */
async function faultsOf(page: Page, name: PageName): Promise<string[]> {
  await openAlone(page, name);
  const faults: string[] = [];
  for (let hasMore = true, views = 0; hasMore && views < 3; views++) {
    await page.evaluate(rest);
    faults.push(...(await page.evaluate(stolenTaps)));
    hasMore = await page.evaluate(scrollOn);
  }
  await page.evaluate(() => program.closePages());
  return [...new Set(faults)].map((fault) => `${name}: ${fault}`);
}

it.concurrent.each([
  { where: "a phone with large letters", viewport: { width: 360, height: 740 }, fontScale: 1.4 },
  { where: "a desktop", viewport: { width: 1024, height: 768 }, fontScale: 1 },
])(
  "on $where, every button of all pages gets its taps",
  { timeout: 300_000 },
  async ({ viewport, fontScale }) => {
    const page = await openProgram(
      { simulator: { answers: {}, history: 300 }, preferences: { fontScale } },
      { viewport, reducedMotion: "reduce" },
    );
    await page.getByRole("option").first().waitFor();
    const faults: string[] = [];
    for (const name of everyPage) faults.push(...(await faultsOf(page, name)));
    expect(faults).toEqual([]);
  },
);
