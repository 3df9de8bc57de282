import { expect, it } from "vitest";
import { describeLibrary } from "../describeLibrary.ts";
import { LastKeyWalk } from "../walk/LastKeyWalk.ts";

/** `ZELK_LAST_KEY=7:200 npx vitest run test/telegram/program/lastKey` has the program end 200 times, with the seed 7. */
const [seed = 8, evenings = 1] = (process.env.ZELK_LAST_KEY ?? "").split(":").filter(Boolean).map(Number);

describeLibrary("a program that ends right after the last key", () => {
  it("has every word in its place the next time", { timeout: 120_000 + evenings * 60_000 }, async () => {
    const walk = new LastKeyWalk(seed);
    try {
      await walk.start();
      for (let done = 0; done < evenings; done++) {
        await walk.evening();
        // Whoever waits for many sees how far it is.
        if (process.env.ZELK_LAST_KEY) console.info(walk.log.splice(0).join("\n"));
      }
    } catch (error) {
      walk.faults.push(String((error as Error).stack));
    } finally {
      await walk.program.stop();
    }
    expect(walk.faults, `Seed ${seed}:\n${walk.log.join("\n")}\n`).toEqual([]);
  });
});
