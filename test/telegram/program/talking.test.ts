import { expect, it } from "vitest";
import { describeLibrary } from "../describeLibrary.ts";
import { TalkingWalk } from "../walk/TalkingWalk.ts";

/** `ZELK_TALK=7:3000 npx vitest run test/telegram/program/talking` walks 3000 steps with the seed 7. */
const [seed = 1, steps = 40] = (process.env.ZELK_TALK ?? "").split(":").filter(Boolean).map(Number);
/** So many at a time: what goes wrong is found soon after. */
const stretch = 10;
/** A slow machine takes fewer steps in the usual run. */
const limitMs = process.env.ZELK_TALK ? Number.POSITIVE_INFINITY : 20_000;

describeLibrary("two people over the real library", () => {
  it("tell the same conversation, whatever both do", { timeout: 120_000 + steps * 20_000 }, async () => {
    const walk = new TalkingWalk(seed);
    try {
      await walk.start();
      const until = Date.now() + limitMs;
      for (let done = 0; done < steps && Date.now() < until; done += stretch) {
        for (let step = 0; step < stretch; step++) await walk.step();
        const way = `ZELK_TALK=${seed}:${done + stretch} goes the same way:\n`;
        expect(await walk.rest(), `${way}${walk.log.join("\n")}\n`).toEqual([]);
        if (process.env.ZELK_TALK) console.info(`${walk.log.splice(0).join("\n")}\n${done + stretch} steps`);
      }
    } finally {
      await walk.stop();
    }
  });
});
