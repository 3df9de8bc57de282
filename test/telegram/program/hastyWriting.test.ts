import { expect, it } from "vitest";
import { describeLibrary } from "../describeLibrary.ts";
import { WritingWalk } from "../walk/WritingWalk.ts";

/** `ZELK_WRITE=7:3000 npx vitest run test/telegram/program/hastyWriting` walks 3000 steps with the seed 7. */
const [seed = 1, steps = 100] = (process.env.ZELK_WRITE ?? "").split(":").filter(Boolean).map(Number);
/** So many at a time: what goes wrong is found soon after. */
const stretch = 25;

describeLibrary("hasty writing over the real library", () => {
  const timeout = 120_000 + steps * 20_000;
  // It takes minutes, so it has to be asked for.
  it.runIf(process.env.ZELK_WRITE)(
    "arrives once and in order, or waits for the user, beside all that they missed",
    { timeout },
    async () => {
      const walk = new WritingWalk(seed);
      try {
        await walk.start();
        for (let done = 0; done < steps; done += stretch) {
          for (let step = 0; step < stretch; step++) await walk.step();
          const found = await walk.rest().catch((error) => [String(error)]);
          expect(found, `Seed ${seed}, after these steps:\n${walk.log.join("\n")}\n`).toEqual([]);
          console.info(`${walk.log.splice(0).join("\n")}\n${done + stretch} steps`);
        }
      } finally {
        await walk.program.stop();
      }
    },
  );
});
