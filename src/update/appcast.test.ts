import { expect, it } from "vitest";
import { compareVersions } from "./appcast.ts";

it.each([
  ["1.10", "1.9", 1],
  ["1.2", "1.2.0", 0],
  ["0.9.9", "1", -1],
  ["2.0-beta", "1.9", 1],
])("%s against %s", (a, b, expected) => {
  expect(Math.sign(compareVersions(a, b))).toBe(expected);
});
