import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { everyPage, openAlone } from "../chats/everyPage.ts";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { countObjects } from "../support/countObjects.ts";
import { deedsInChat, readOtherChats } from "./deeds.ts";

declare const program: Program;

/** `ZELK_DAY=20 npx vitest run test/day` has 20 rounds, in which every page is opened, too. */
const ownRounds = Number(process.env.ZELK_DAY ?? 0);
const rounds = ownRounds || 5;
/** These load what is kept on purpose. */
const firstRounds = 2;

async function openEveryPage(page: Page): Promise<void> {
  for (const name of everyPage) {
    await openAlone(page, name);
    await page.waitForTimeout(100);
  }
  await page.evaluate(() => program.closePages());
}

/** Does it again and again, and tells of what there is more each time. */
async function growthOf(page: Page, deeds: readonly ((page: Page) => Promise<void>)[]): Promise<string[]> {
  const session = await page.context().newCDPSession(page);
  const counts: Readonly<Record<string, number>>[] = [];
  for (let round = 1; round <= rounds; round++) {
    for (const act of deeds) await act(page);
    // What fades away is gone then.
    await page.waitForTimeout(500);
    // The test's own notes.
    await page.evaluate(() => {
      program.sent.length = 0;
      program.results.length = 0;
    });
    if (round >= firstRounds) counts.push(await countObjects(session));
  }
  const grows = (name: string) =>
    counts.slice(1).every((count, before) => (count[name] ?? 0) > (counts[before]![name] ?? 0));
  return Object.keys(counts.at(-1)!)
    .filter(grows)
    .map((name) => `${name}: ${counts.map((count) => count[name] ?? 0)}`);
}

it("nothing grows with each round of a day", { timeout: 180_000 + ownRounds * 120_000 }, async () => {
  const page = await openProgram(
    { simulator: { answers: {}, history: 300 } },
    { viewport: { width: 1100, height: 800 } },
  );
  await page.getByRole("option", { name: /^Karin/ }).click();
  expect(await growthOf(page, deedsInChat)).toEqual([]);
  expect(await growthOf(page, ownRounds ? [readOtherChats, openEveryPage] : [readOtherChats])).toEqual([]);
});
