import { expect, test } from "vitest";
import { Slices } from "./Slices.ts";

test("works off a flood in order, and gives the page back after a short slice", async () => {
  const handled: number[] = [];
  const slices = new Slices<number>((value) => {
    for (const end = performance.now() + 1; performance.now() < end; );
    handled.push(value);
    // What arrives meanwhile comes last.
    if (value === 0) slices.add([50]);
  });
  slices.add(Array.from({ length: 50 }, (_, index) => index));
  expect(handled.length).toBeLessThan(12);

  await expect.poll(() => handled).toHaveLength(51);
  expect(handled).toEqual(Array.from({ length: 51 }, (_, index) => index));
});
