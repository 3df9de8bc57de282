import { expect, test } from "vitest";
import { ReadingWalk } from "./ReadingWalk.ts";
import { shorten } from "./shorten.ts";

// ZELK_READER=1:200 walks the seeds from 1 on, two hundred of them; ZELK_READER=17 only this one, and prints what happened.
// SLOW=3 gives them a processor that is three times slower.
// WITHOUT=fling,3,5 leaves deeds out, or steps; SHORTEN=1 leaves out by itself what a fault doesn't need.
const [first = "1", count = process.env.ZELK_READER ? "1" : "4"] = (process.env.ZELK_READER ?? "")
  .split(":")
  .filter(Boolean);
const { STEPS = "12", WITHOUT = "", SHORTEN } = process.env;
/** Pages that are open at once. */
const atOnce = 4;

test("whoever reads sees everything, and nothing moves under their eye", { timeout: 3_600_000 }, async () => {
  const without = new Set(WITHOUT.split(","));
  const faults: string[] = [];
  const seeds = Array.from({ length: Number(count) }, (_, index) => Number(first) + index);
  const walkOn = async () => {
    for (let seed = seeds.shift(); seed !== undefined; seed = seeds.shift()) {
      let walk = new ReadingWalk(seed, without);
      await walk.go(Number(STEPS));
      if (walk.faults.length > 0 && SHORTEN) walk = await shorten(seed, Number(STEPS));
      if (walk.faults.length > 0) faults.push(`seed ${seed}: ${walk.log.join("\n  ")}`);
      if (process.env.ZELK_READER && count === "1") console.info(walk.log.join("\n"));
    }
  };
  await Promise.all(Array.from({ length: SHORTEN ? 1 : atOnce }, walkOn));
  expect(faults.join("\n")).toBe("");
});
