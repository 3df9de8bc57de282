import { expect, it } from "vitest";
import { steadyPlaces } from "./steadyPlaces.ts";

it.each([
  ["a row below moves to the top", "eabcdf", "ebcdaf"],
  ["one of them moves to the top", "cabdef", "abcdef"],
  ["one of them moves to the end", "abdefc", "abcdef"],
  ["one of them has gone", "abdef", "ab-def"],
  ["one above has gone", "bcdef", "ebcdf"],
  ["there are others in place of all", "xyz", "xyz"],
])("keeps the rows b, c and d in their places when %s", (_, now, shown) => {
  const places = steadyPlaces({ first: 1, keys: [..."bcd"] }, now.length, (index) => now[index]!);
  expect(places.map((index) => (index === undefined ? "-" : now[index])).join("")).toBe(shown);
});
