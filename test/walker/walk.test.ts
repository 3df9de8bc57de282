import { afterAll, beforeAll, expect, it } from "vitest";
import { type BrowserRun, openBrowser } from "../support/openBrowser.ts";
import { phone, tablet } from "./actions.ts";
import { Walker } from "./Walker.ts";

/** `ZELK_WALK=7:3000 npx vitest run test/walker` walks 3000 steps with the seed 7. */
const [ownSeed, steps = 120] = (process.env.ZELK_WALK ?? "").split(":").filter(Boolean).map(Number);
const seeds = ownSeed === undefined ? [1, 2] : [ownSeed];
/** A slow machine takes fewer steps in the usual run, whose longest test this is. */
const limitMs = ownSeed === undefined ? 120_000 : Number.POSITIVE_INFINITY;
/** So many at a time: what goes wrong is found soon after. */
const stretch = 100;

let browser: BrowserRun;

beforeAll(async () => {
  browser = await openBrowser();
});
afterAll(() => browser?.close());

it.concurrent.each(seeds)(
  "an impatient person loses nothing, with the seed %i",
  { timeout: 60_000 + steps * 3000 },
  async (seed) => {
    const page = await browser.newPage({
      viewport: seed % 2 ? phone : tablet,
      locale: "en",
      // Nobody looks at it, and without a graphics card each picture takes its time.
      deviceScaleFactor: 0.5,
    });
    const walker = await Walker.start(page, seed);
    const until = Date.now() + limitMs;
    for (let done = 0; done < steps && Date.now() < until; done += stretch) {
      const faults = await walker.walk(Math.min(stretch, steps - done), until);
      expect(faults, `Seed ${seed}, after these steps:\n${walker.log.join("\n")}\n`).toEqual([]);
      // Whoever waits for a long walk sees how far it is.
      if (ownSeed !== undefined) console.info(`${walker.log.splice(0).join("\n")}\n${done + stretch} steps`);
    }
    await page.context().close();
  },
);
