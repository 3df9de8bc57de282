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
  readonly theme?: Partial<typeof usualTheme>;
  readonly hasHighContrast?: boolean;
  /** Our own words may end in "…" where hardly anybody has so little room. */
  readonly isExtreme?: boolean;
}

const usualTheme = {
  mode: "system" as "system" | "light" | "dark",
  fontScale: 1,
  brandColor: 0xff007aff,
  chatWallpaperId: "aurora",
};

const looks = {
  // High enough to show most of a page at once.
  german: { language: "de", width: 320, height: 1200, theme: { fontScale: 1.4 }, isExtreme: true },
  // A small laptop whose browser shows everything at twice its size.
  zoomed: { language: "de", width: 640, height: 340, theme: { fontScale: 1.4 }, isExtreme: true },
  contrast: { language: "en", width: 360, height: 740, hasHighContrast: true },
  french: { language: "fr", width: 360, height: 640, theme: { mode: "dark" } },
  japanese: { language: "ja", width: 320, height: 568, theme: { fontScale: 1.4 }, isExtreme: true },
  chinese: { language: "zh-Hant", width: 360, height: 740 },
  onItsSide: { language: "fr", width: 740, height: 360 },
  low: { language: "es", width: 1024, height: 400 },
  split: { language: "de", width: 640, height: 600 },
  coloured: {
    language: "en",
    width: 360,
    height: 740,
    theme: { mode: "dark", brandColor: 0xffffcc00, chatWallpaperId: "dusk" },
  },
} satisfies Record<string, Look>;

/** `ZELK_LOOKS=all npx vitest run test/seen` looks at everything in all of them, `ZELK_LOOKS=japanese` in one. */
const wish = process.env.ZELK_LOOKS;
const usual = ["german", "zoomed", "contrast"];
const chosen: [string, Look][] = Object.entries(looks).filter(([name]) =>
  wish === undefined ? usual.includes(name) : wish === "all" || wish === name,
);
/** Otherwise only what everybody sees every day. */
const openedPlaces = Object.entries(places).filter(
  ([name]) => wish !== undefined || /^(chats|menu of a (chat|message))$/.test(name),
);

function start(): Promise<Page> {
  const [, { width, height }] = chosen[0]!;
  // What shines through glass makes its texts harder to read than they are.
  const hasBlur = wish !== undefined;
  return openProgram(
    { simulator: { answers: {}, history: 300 } },
    { viewport: { width, height }, reducedMotion: "reduce", hasBlur },
  );
}

/** What is open stays so, as when its user turns their phone or changes the settings of their system. */
async function takeOn(page: Page, { language, width, height, theme, hasHighContrast }: Look): Promise<void> {
  await page.setViewportSize({ width, height });
  await page.emulateMedia({ forcedColors: hasHighContrast ? "active" : "none" });
  await page.evaluate(
    async ([tag, look]) => {
      const { locale, theme } = program.models!;
      Object.assign(theme, look);
      const [language = "", script] = tag.split("-");
      locale.locale = { language, script };
      await locale.apply();
    },
    [language, { ...usualTheme, ...theme }] as const,
  );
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

async function lookOnce(page: Page, { isExtreme, hasHighContrast }: Look): Promise<string[]> {
  const sights = await page.evaluate(findHidden);
  // With high contrast the system chooses the colours.
  if (wish !== undefined && !hasHighContrast) {
    await page.evaluate(toggleTexts);
    const ground = (await page.screenshot()).toString("base64");
    await page.evaluate(toggleTexts);
    sights.push(...(await page.evaluate(findFaint, ground)));
  }
  const isFault = ({ what }: Sight) => !isExtreme || what !== "ends in …";
  return sights.filter(isFault).map(({ what, text, box }) => `${what}: ${text} [${box}]`);
}

/** Whoever looks mostly waits for a page to rest, so three share the work. */
async function findAll(look: (faults: string[]) => Promise<void>): Promise<string[]> {
  const faults: string[] = [];
  await Promise.all(Array.from({ length: 3 }, () => look(faults)));
  return faults;
}

it("every page can be read and reached", { timeout: 1_800_000 }, async () => {
  const left = everyPage.values();
  const faults = await findAll(async (faults) => {
    const page = await start();
    await page.getByRole("option").first().waitFor();
    for (const name of left) {
      await openAlone(page, name);
      for (const [as, look] of chosen) {
        await takeOn(page, look);
        for (let hasMore = true, views = 0; hasMore && views < (wish ? 4 : 1); views++) {
          if (views > 0) await page.evaluate(rest);
          faults.push(...(await lookAt(page, look)).map((fault) => `${name} (${as}), ${fault}`));
          hasMore = await page.evaluate(scrollOn);
        }
      }
      await page.evaluate(() => program.closePages());
    }
  });
  expect(faults).toEqual([]);
});

it("so can what opens over them", { timeout: 1_800_000 }, async () => {
  const left = openedPlaces.values();
  const faults = await findAll(async (faults) => {
    for (const [name, open] of left) {
      const page = await start();
      await open(page);
      for (const [as, look] of chosen) {
        await takeOn(page, look);
        faults.push(...(await lookAt(page, look)).map((fault) => `${name} (${as}), ${fault}`));
      }
      await page.context().close();
    }
  });
  expect(faults).toEqual([]);
});
