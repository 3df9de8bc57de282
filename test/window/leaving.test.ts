import { describe, expect, it } from "vitest";
import { RealScreen } from "../support/RealScreen.ts";
import { LeavingWalk } from "./LeavingWalk.ts";

/** `ZELK_LEAVE=7:300 npx vitest run test/window/leaving` tries 300 ways to leave the window, with the seed 7. */
const [seed = 144, times = 5] = (process.env.ZELK_LEAVE ?? "").split(":").filter(Boolean).map(Number);

describe.skipIf(RealScreen.isMissing)("a window that is left in the middle of something", () => {
  it("is locked at once, and after the PIN as it was", { timeout: 120_000 + times * 30_000 }, async () => {
    const walk = await LeavingWalk.start(seed);
    for (let done = 0; done < times; done++) {
      await walk.step();
      // Whoever waits for many sees how far it is.
      if (process.env.ZELK_LEAVE) console.info(walk.log.splice(0).join("\n"));
    }
    await walk.stop();
    expect(walk.faults, `Seed ${seed}:\n${walk.log.join("\n")}\n`).toEqual([]);
  });
});
