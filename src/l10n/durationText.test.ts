import { expect, it } from "vitest";
import { durationText } from "./durationText.ts";
import { paddedDurationText } from "./paddedDurationText.ts";

it.each([
  [9, "0:09", "00:09"],
  [754, "12:34", "12:34"],
  [3599, "59:59", "59:59"],
  [3605, "1:00:05", "01:00:05"],
  [45_296, "12:34:56", "12:34:56"],
])("%i seconds", (seconds, text, ofCall) => {
  expect([durationText(seconds), paddedDurationText(seconds)]).toEqual([text, ofCall]);
});
