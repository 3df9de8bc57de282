import { expect, onTestFinished, test, vi } from "vitest";
import { watchNetwork } from "./watchNetwork.ts";

test("tells of other addresses and of a sleep, and of nothing else", () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  let address = "192.0.2.1";
  let now = "";
  const heard: string[] = [];
  const stop = watchNetwork(
    () => heard.push(now),
    () => address,
  );
  const pass = (what: string, happen: () => void) => {
    now = what;
    happen();
    vi.advanceTimersByTime(60_000);
  };
  const moveClock = (ms: number) => vi.setSystemTime(Date.now() + ms);
  pass("a quiet minute", () => {});
  pass("another network", () => {
    address = "198.51.100.7";
  });
  pass("a clock put right", () => moveClock(5000));
  pass("a night", () => moveClock(8 * 3_600_000));
  stop();
  pass("a night after the end", () => moveClock(8 * 3_600_000));
  expect(heard).toEqual(["another network", "a night"]);
});
