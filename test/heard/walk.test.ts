/*
 * Lets seeded walks press keys in the program and expects no faults; a failure prints the seed and
 * the log, from which it can be followed.
 */
import { expect, it } from "vitest";
import { KeyWalk } from "./KeyWalk.ts";

/** `ZELK_KEYS=7:3000 npx vitest run test/heard` presses 3000 keys with the seed 7. */
const [ownSeed, steps = 150] = (process.env.ZELK_KEYS ?? "").split(":").filter(Boolean).map(Number);
/**
 * `KeyWalk` opens a narrow page for an odd seed and a wide one for an even, so 1 and 2 cover both.
 */
const seeds = ownSeed === undefined ? [1, 2] : [ownSeed];
const limitMs = ownSeed === undefined ? 20_000 : Number.POSITIVE_INFINITY;

it.concurrent.each(seeds)(
  "whoever goes by keys alone always hears where they are, with the seed %i",
  { timeout: 120_000 + steps * 3000 },
  async (seed) => {
    const walk = await KeyWalk.start(seed);
    const faults = await walk.walk(steps, Date.now() + limitMs);
    expect([...new Set(faults)], `Seed ${seed}, after these keys:\n${walk.log.join("\n")}\n`).toEqual([]);
  },
);
