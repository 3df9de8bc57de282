import { expect, onTestFinished, test, vi } from "vitest";
import { watchNetwork } from "./watchNetwork.ts";

const night = 8 * 3_600_000;

test("tells of other addresses and of a sleep, and of nothing else", () => {
  vi.useFakeTimers();
  onTestFinished(() => void vi.useRealTimers());
  let address = "192.0.2.1";
  let slept = 0;
  let now = "";
  const heard: [string, number][] = [];
  const stop = watchNetwork((ms) => heard.push([now, Math.round(ms)]), {
    outerAddresses: () => address,
    uptime: () => (performance.now() + slept) / 1000,
  });
  const pass = (what: string, happen: () => void) => {
    now = what;
    happen();
    vi.advanceTimersByTime(60_000);
  };
  const sleep = (ms: number) => {
    slept += ms;
  };
  pass("a quiet minute", () => {});
  pass("another network", () => {
    address = "198.51.100.7";
  });
  pass("a clock put right", () => vi.setSystemTime(Date.now() + night));
  pass("a night", () => sleep(night));
  stop();
  pass("a night after the end", () => sleep(night));
  expect(heard).toEqual([
    ["another network", 0],
    ["a night", night],
  ]);
});
