import { expect, test } from "vitest";
import { Walk } from "./Walk.ts";

// ZELK_LIVES=1:2000 walks the seeds from 1 on, two thousand of them; ZELK_LIVES=17 only this one, and prints what happened.
// WORD=w3. then tells after each step where this word is. WITHOUT=machine,slowDisk,secondUser leaves these out.
const [first = "1", count = process.env.ZELK_LIVES ? "1" : "30"] = (process.env.ZELK_LIVES ?? "")
  .split(":")
  .filter(Boolean);
const { STEPS = "40", WITHOUT = "", WORD } = process.env;

test("whatever ends when, each word is where it belongs", { timeout: 3_600_000 }, async () => {
  const without = new Set(WITHOUT.split(","));
  const faults: string[] = [];
  for (let seed = Number(first); seed < Number(first) + Number(count); seed++) {
    const walk = new Walk(seed, without, WORD);
    await walk.go(Number(STEPS));
    if (walk.faults.length > 0) faults.push(`seed ${seed}: ${walk.faults.slice(0, 4).join("; ")}`);
    if (process.env.ZELK_LIVES && count === "1") console.info(walk.log.join("\n"));
  }
  expect(faults).toEqual([]);
});
