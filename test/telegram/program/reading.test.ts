import { expect, it } from "vitest";
import { describeLibrary } from "../describeLibrary.ts";
import { ReadingWalk } from "../walk/ReadingWalk.ts";

/**
 * `ZELK_READ=7:3000 npx vitest run test/telegram/program/reading` walks 3000 steps with the seed 7. With `7:3000:2` the
 * user has two devices, and both must show the same.
 */
const [seed = 3, steps = 60, devices = 1] = (process.env.ZELK_READ ?? "")
  .split(":")
  .filter(Boolean)
  .map(Number);
/** A slow machine takes fewer steps in the usual run. */
const limitMs = process.env.ZELK_READ ? Number.POSITIVE_INFINITY : 40_000;

describeLibrary("a day of reading over the real library", () => {
  it("shows what Telegram knows after each step", { timeout: 120_000 + steps * 20_000 }, async () => {
    const first = new ReadingWalk(seed);
    const walks = [first];
    while (walks.length < devices) walks.push(first.onAnotherDevice());
    try {
      for (const walk of walks) await walk.start();
      const until = Date.now() + limitMs;
      for (let step = 1; step <= steps && Date.now() < until; step++) {
        const turn = step % devices;
        const found = [await walks[turn]!.step()];
        for (const [index, walk] of walks.entries()) if (index !== turn) found.push(await walk.compare());
        const way = `ZELK_READ=${seed}:${step}:${devices} goes the same way:\n${first.log.join("\n")}\n`;
        expect(found.flat(), way).toEqual([]);
      }
    } finally {
      for (const { program } of walks) await program.stop();
    }
  });
});
