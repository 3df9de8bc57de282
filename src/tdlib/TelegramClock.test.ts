/*
 * Checks `TelegramClock` against a machine clock that the tests move by hand, with Telegram's time
 * coming from updates or from the `ask` callback. Times are in seconds for the clock and in
 * milliseconds for the fake timers, so 5_000_000 is second 5000.
 */
import { afterEach, expect, test, vi } from "vitest";
import { Broadcast } from "../base/Broadcast.ts";
import { passedTime } from "../base/passedTime.ts";
import type { TdUpdate } from "./TdUpdate.ts";
import { TelegramClock } from "./TelegramClock.ts";

afterEach(() => void vi.useRealTimers());

test("tells Telegram's time, also when the machine's clock is set meanwhile", async () => {
  vi.useFakeTimers({ now: 5_000_000 });
  const value = (seconds: number) => ({ "@type": "optionValueInteger", value: String(seconds) }) as const;
  const updates = new Broadcast<TdUpdate>();
  const clock = new TelegramClock({ updates, ask: async () => value(8601) as never });
  // Whole seconds say little of a clock that is nearly right.
  updates.add({ "@type": "updateOption", name: "unix_time", value: value(4999) });
  // The update is only one second behind the machine's 5000, so the machine's time stands; the
  // next one is 3600 ahead and is taken over.
  expect(clock.now).toBe(5000);
  updates.add({ "@type": "updateOption", name: "unix_time", value: value(8600) });
  expect(clock.now).toBe(8600);
  // The library has no news of that.
  for (const machine of [8_601_000, 2_000_000]) {
    vi.setSystemTime(machine);
    expect(clock.now).toBe(8601);
  }
  vi.setSystemTime(9_999_000);
  // Right after the leap the clock still follows the machine; only the answer from `ask` brings it
  // back to 8601.
  expect(clock.now).toBe(9999);
  await vi.waitFor(() => expect(clock.now).toBe(8601));
});

test("an answer from before a sleep doesn't count", async () => {
  vi.useFakeTimers({ now: 5_000_000 });
  const answers: ((value: unknown) => void)[] = [];
  const ask = () => new Promise<never>((resolve) => answers.push(resolve as never));
  const clock = new TelegramClock({ updates: new Broadcast(), ask });
  const sleep = (seconds: number) => vi.setSystemTime(Date.now() + seconds * 1000);
  const tell = (seconds: number) =>
    answers.shift()!({ "@type": "optionValueInteger", value: String(seconds) });
  sleep(600);
  expect(clock.now).toBe(5600);
  sleep(3600);
  tell(5600);
  // The answer 5600 was asked for before the second sleep and would be 3600 seconds late. It is
  // dropped and a new question must follow, whose answer is 5000 + 600 + 3600 = 9200.
  await vi.waitFor(() => expect(answers).toHaveLength(1));
  tell(9200);
  await vi.advanceTimersByTimeAsync(0);
  expect(clock.now).toBe(9200);
});

test("what others wait for goes on while the machine sleeps, not when its clock is set", async () => {
  vi.useFakeTimers({ now: 5_000_000 });
  let telegram = 5000;
  const ask = async () => ({ "@type": "optionValueInteger", value: String(telegram) }) as never;
  const clock = new TelegramClock({ updates: new Broadcast(), ask });
  // Moves the machine's clock by `leap` and Telegram's by `ofTelegram`, and gives the seconds that
  // `passedTime` gained afterwards. `before` is read after the leap, so the result holds only what
  // the clock's correction added.
  const passed = async (leap: number, ofTelegram: number) => {
    vi.setSystemTime(Date.now() + leap * 1000);
    telegram += ofTelegram;
    const before = passedTime();
    expect(clock.now).toBeGreaterThan(0);
    // Lets the pending answer arrive without moving the time.
    await vi.advanceTimersByTimeAsync(0);
    return Math.round((passedTime() - before) / 1000);
  };
  // The first answer says only when the page began.
  await passed(600, 600);
  expect(await passed(3600, 3600)).toBe(3600);
  // Telegram's time stood still, so the machine's clock was merely set and nobody's wait may get
  // shorter.
  expect(await passed(3600, 0)).toBe(0);
  expect(await passed(-3600, 0)).toBe(0);
  // It woke up with a clock that is wrong.
  expect(await passed(9000, 3600)).toBe(3600);
});
