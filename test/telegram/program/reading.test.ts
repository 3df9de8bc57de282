import { expect, it } from "vitest";
import { describeLibrary } from "../describeLibrary.ts";
import { ReadingWalk } from "../walk/ReadingWalk.ts";

/** `ZELK_READ=7:3000 npx vitest run test/telegram/program/reading` walks 3000 steps with the seed 7. */
const [seed = 3, steps = 60] = (process.env.ZELK_READ ?? "").split(":").filter(Boolean).map(Number);
/** A slow machine takes fewer steps in the usual run. */
const limitMs = process.env.ZELK_READ ? Number.POSITIVE_INFINITY : 40_000;

describeLibrary("a day of reading over the real library", () => {
  it("shows what Telegram knows after each step", { timeout: 120_000 + steps * 20_000 }, async () => {
    const walk = new ReadingWalk(seed);
    try {
      await walk.start();
      const until = Date.now() + limitMs;
      for (let step = 1; step <= steps && Date.now() < until; step++) {
        const found = await walk.step();
        const way = `ZELK_READ=${seed}:${step} goes the same way:\n${walk.log.join("\n")}\n`;
        expect(found, way).toEqual([]);
      }
    } finally {
      await walk.program.stop();
    }
  });
});
