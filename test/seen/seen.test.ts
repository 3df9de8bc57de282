import type { Page } from "playwright-core";
import { expect, it } from "vitest";
import { everyPage, openAlone, rest, scrollOn } from "../chats/everyPage.ts";
import { openProgram } from "../chats/openProgram.ts";
import type { Program } from "../chats/programPage.tsx";
import { findFaint, findHidden, type Sight, toggleTexts } from "./inPage.ts";
import { places } from "./places.ts";

declare const program: Program;

interface Look {
  readonly language: string;
  readonly width: number;
  readonly height: number;
  readonly preferences?: NonNullable<Parameters<typeof openProgram>[0]>["preferences"];
  /** Our own words may end in "…" where hardly anybody has so little room. */
  readonly isExtreme?: boolean;
}

const looks = {
  // High enough to show most of a page at once.
  german: { language: "de", width: 320, height: 1200, preferences: { fontScale: 1.4 }, isExtreme: true },
  french: { language: "fr", width: 360, height: 640, preferences: { appearanceMode: "dark" } },
  japanese: { language: "ja", width: 320, height: 568, preferences: { fontScale: 1.4 }, isExtreme: true },
  chinese: { language: "zh-Hant", width: 360, height: 740 },
  // As a browser has it that shows everything at twice its size.
  zoomed: { language: "en", width: 640, height: 400 },
  low: { language: "es", width: 1024, height: 400 },
  split: { language: "de", width: 640, height: 600 },
  coloured: {
    language: "en",
    width: 360,
    height: 740,
    preferences: { appearanceMode: "dark", brandColor: 0xffffcc00, chatWallpaperId: "dusk" },
  },
} satisfies Record<string, Look>;

/** `ZELK_LOOKS=all npx vitest run test/seen` looks at everything in all of them, `ZELK_LOOKS=japanese` in one. */
const wish = process.env.ZELK_LOOKS;
const chosen: [string, Look][] = Object.entries(looks).filter(([name]) =>
  wish === undefined ? name === "german" : wish === "all" || wish === name,
);
/** Otherwise only what everybody sees every day. */
const openedPlaces = Object.entries(places).filter(
  ([name]) => wish !== undefined || /^(chats|menu of a message)$/.test(name),
);

function start({ width, height, preferences }: Look): Promise<Page> {
  const options = { simulator: { answers: {}, history: 300 }, preferences };
  // What shines through glass makes its texts harder to read than they are.
  const hasBlur = wish !== undefined;
  return openProgram(options, { viewport: { width, height }, reducedMotion: "reduce", hasBlur });
}

async function speak(page: Page, { language }: Look): Promise<void> {
  await page.evaluate(async (tag) => {
    const { locale } = program.models!;
    const [language = "", script] = tag.split("-");
    locale.locale = { language, script };
    await locale.apply();
  }, language);
  await page.evaluate(rest);
}

/** What is still there after a moment: a chat may have been on its way to its newest messages. */
async function lookAt(page: Page, look: Look): Promise<string[]> {
  const faults = await lookOnce(page, look);
  if (faults.length === 0) return [];
  await page.waitForTimeout(500);
  const still = await lookOnce(page, look);
  return faults.filter((fault) => still.includes(fault));
}

async function lookOnce(page: Page, { isExtreme }: Look): Promise<string[]> {
  const sights = await page.evaluate(findHidden);
  if (wish !== undefined) {
    await page.evaluate(toggleTexts);
    const ground = (await page.screenshot()).toString("base64");
    await page.evaluate(toggleTexts);
    sights.push(...(await page.evaluate(findFaint, ground)));
  }
  const isFault = ({ what }: Sight) => !isExtreme || what !== "ends in …";
  return sights.filter(isFault).map(({ what, text, box }) => `${what}: ${text} [${box}]`);
}

it.each(chosen)("every page can be read and reached: %s", { timeout: 1_800_000 }, async (_, look) => {
  const page = await start(look);
  await page.getByRole("option").first().waitFor();
  await speak(page, look);
  const faults: string[] = [];
  for (const name of everyPage) {
    await openAlone(page, name);
    for (let hasMore = true, views = 0; hasMore && views < (wish ? 4 : 1); views++) {
      faults.push(...(await lookAt(page, look)).map((fault) => `${name}, ${fault}`));
      hasMore = await page.evaluate(scrollOn);
      if (hasMore) await page.evaluate(rest);
    }
    await page.evaluate(() => program.closePages());
  }
  expect(faults).toEqual([]);
});

it.each(chosen)("so can what opens over them: %s", { timeout: 1_800_000 }, async (_, look) => {
  const faults: string[] = [];
  for (const [name, open] of openedPlaces) {
    const page = await start(look);
    await open(page);
    await speak(page, look);
    faults.push(...(await lookAt(page, look)).map((fault) => `${name}, ${fault}`));
    await page.context().close();
  }
  expect(faults).toEqual([]);
});
