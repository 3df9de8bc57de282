/*
 * Checks the two promises of `Slices` with real time: a flood is split up without losing its
 * order, and an answer's receiver runs before the next update.
 */
import { expect, test } from "vitest";
import { Slices } from "./Slices.ts";

test("works off a flood in order, and gives the page back after a short slice", async () => {
  const handled: number[] = [];
  const slices = new Slices<number>(
    (value) => {
      // Keeps the thread busy for 1 ms per value, so a slice of 8 ms ends after about 8 of the 50.
      for (const end = performance.now() + 1; performance.now() < end; );
      handled.push(value);
      // What arrives meanwhile comes last.
      if (value === 0) slices.add([50]);
    },
    () => false,
  );
  slices.add(Array.from({ length: 50 }, (_, index) => index));
  // `add` works off the first slice before it returns, so the count is that of one slice.
  expect(handled.length).toBeLessThan(12);

  await expect.poll(() => handled).toHaveLength(51);
  expect(handled).toEqual(Array.from({ length: 51 }, (_, index) => index));
});

test("whoever waited for an answer goes on before anything newer is told", async () => {
  const seen: string[] = [];
  const slices = new Slices<string>(
    (value) => {
      seen.push(value);
      if (value !== "answer") return;
      // Takes more than one microtask to go on, as a caller with several awaits would; the later
      // update has to wait for all of them.
      void Promise.resolve(value).then(async () => {
        await undefined;
        seen.push("goes on");
      });
    },
    (value) => value === "answer",
  );
  slices.add(["update", "answer", "later update"]);
  await expect.poll(() => seen).toHaveLength(4);
  expect(seen).toEqual(["update", "answer", "goes on", "later update"]);
});
