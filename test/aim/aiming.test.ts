import { expect, it } from "vitest";
import { AimingWalk } from "./AimingWalk.ts";

// ZELK_AIM=7 aims forty times with the seed 7 and tells of it; ZELK_AIM=1:8 does so with eight seeds from 1 on.
const [first = 1, count = process.env.ZELK_AIM ? 1 : 3] = (process.env.ZELK_AIM ?? "")
  .split(":")
  .filter(Boolean)
  .map(Number);
const { PRESSES = process.env.ZELK_AIM ? "40" : "5" } = process.env;

it.concurrent.each(Array.from({ length: count }, (_, index) => first + index))(
  "what one aims at is what one hits, with the seed %i",
  { timeout: 60_000 + Number(PRESSES) * 5000 },
  async (seed) => {
    const walk = new AimingWalk(seed);
    await walk.go(Number(PRESSES));
    if (process.env.ZELK_AIM && count === 1) console.info(walk.log.join("\n"));
    expect(walk.faults, `Seed ${seed}, after these steps:\n${walk.log.join("\n")}\n`).toEqual([]);
  },
);
