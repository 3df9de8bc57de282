import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { TdError } from "../tdlib/TdError.ts";
import { addSleep, passedTime, startWait } from "./passedTime.ts";

const hour = 3_600_000;

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it.each([
  ["a machine that stays awake", 2 * hour, 0, 2 * hour],
  ["one that sleeps for a part of it", 2 * hour, hour, hour],
  ["one that sleeps beyond the end", 2 * hour, 9 * hour, 0],
  ["longer than a timer can last", 24 * 60 * hour, 0, 24 * 60 * hour],
])("a wait ends when it should on %s", (_, ms, slept, awake) => {
  const begun = passedTime();
  let ends: number | undefined;
  startWait(ms, () => {
    ends = passedTime() - begun;
  });
  const refused = new TdError(429, `Too Many Requests: retry after ${ms / 1000}`);
  vi.setSystemTime(0);
  if (slept > 0) addSleep(slept);
  vi.advanceTimersByTime(0);
  expect(refused.waitLeft).toBe(awake / 1000);
  vi.advanceTimersByTime(Math.max(0, awake - 1));
  expect(ends).toBe(awake > 0 ? undefined : slept);
  vi.advanceTimersByTime(2);
  expect(ends).toBe(Math.max(ms, slept));
});

it("who ends another's wait as both are over is the only one called", () => {
  const calls: string[] = [];
  startWait(hour, () => {
    calls.push("the first");
    other.dispose();
  });
  const other = startWait(hour, () => calls.push("the second"));
  addSleep(hour);
  vi.advanceTimersByTime(0);
  expect(calls).toEqual(["the first"]);
});
