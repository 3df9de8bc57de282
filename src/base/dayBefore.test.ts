import { expect, it, onTestFinished, vi } from "vitest";
import { dayBefore } from "./dayBefore.ts";

it.each([
  ["Pacific/Apia", "2011-12-31T00:10+14:00", "Thu Dec 29 2011"],
  ["Europe/Berlin", "2028-01-01T23:50+01:00", "Fri Dec 31 2027"],
  ["Europe/Berlin", "2028-03-27T00:10+02:00", "Sun Mar 26 2028"],
  ["Africa/Cairo", "2028-04-29T00:10+03:00", "Fri Apr 28 2028"],
  ["America/New_York", "2028-03-01T12:00-05:00", "Tue Feb 29 2028"],
])("in %s the day before %s is %s", (zone, time, day) => {
  onTestFinished(() => void vi.unstubAllEnvs());
  vi.stubEnv("TZ", zone);
  expect(dayBefore(new Date(time)).toDateString()).toBe(day);
});
