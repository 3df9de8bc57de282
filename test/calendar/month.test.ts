import { expect, it } from "vitest";
import { MonthWalk } from "./MonthWalk.ts";

// ZELK_MONTH=7 lives a long month with the seed 7 and tells of it; ZELK_MONTH=1:8 does so with eight seeds from 1 on.
const [first = 1, count = 1] = (process.env.ZELK_MONTH ?? "").split(":").filter(Boolean).map(Number);
const steps = process.env.ZELK_MONTH ? 25 : 5;

it.each(Array.from({ length: count }, (_, index) => first + index))(
  "a program that is left open for a month tells every day rightly, with the seed %i",
  { timeout: 60_000 + steps * 15_000 },
  async (seed) => {
    const walk = new MonthWalk(seed);
    await walk.start();
    for (let step = 0; step < steps && walk.faults.length === 0; step++) await walk.step();
    if (process.env.ZELK_MONTH && count === 1) console.info(walk.log.join("\n"));
    expect(walk.faults, `Seed ${seed}, after these steps:\n${walk.log.join("\n")}\n`).toEqual([]);
  },
);
