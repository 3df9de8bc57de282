/*
 * Checks `timeOnDay` on days when clocks change, each in its own time zone. A row gives the zone,
 * the present moment, the hour and minute wanted, and the moment expected.
 */
import { expect, it, onTestFinished, vi } from "vitest";
import { timeOnDay } from "./timeOnDay.ts";

it.each([
  ["the first of two", "Europe/Berlin", "2028-10-29T01:00+02:00", 2, 50, "2028-10-29T02:50+02:00"],
  [
    "the second once the first is over",
    "Europe/Berlin",
    "2028-10-29T02:10+01:00",
    2,
    50,
    "2028-10-29T02:50+01:00",
  ],
  ["half an hour apart", "Australia/Lord_Howe", "2028-04-02T01:35+10:30", 1, 50, "2028-04-02T01:50+10:30"],
  ["what is over stays over", "Europe/Berlin", "2028-10-29T02:10+01:00", 1, 50, "2028-10-29T01:50+02:00"],
  [
    "what the night leaves out",
    "America/New_York",
    "2028-03-12T00:10-05:00",
    2,
    30,
    "2028-03-12T03:30-04:00",
  ],
  ["a day without midnight", "Africa/Cairo", "2028-04-28T01:05+03:00", 1, 30, "2028-04-28T01:30+03:00"],
])("finds %s in %s", (_, zone, earliest, hours, minutes, expected) => {
  onTestFinished(() => void vi.unstubAllEnvs());
  // Must come before any local date is made, as the midnight below is that of the zone.
  vi.stubEnv("TZ", zone);
  const now = new Date(earliest);
  const day = new Date(now.getFullYear(), now.getMonth(), now.getDate());
  const time = timeOnDay(day, hours, minutes, now.getTime());
  // Compares moments, not clock times: 02:50+02:00 and 02:50+01:00 look alike but are an hour
  // apart.
  expect(new Date(time).toISOString()).toBe(new Date(expected).toISOString());
});
