import type { Disposable } from "./Disposable.ts";

/** Browsers take a longer one for none at all. */
const longestTimerMs = 2 ** 31 - 1;

let sleptMs = 0;
const waits = new Set<() => void>();

/**
 * Milliseconds that go on evenly, whatever is done to the machine's clock. While the machine sleeps `performance.now()` and
 * all timers stand still; this doesn't.
 */
export function passedTime(): number {
  return performance.now() + sleptMs;
}

/** The machine was asleep for so long. */
export function addSleep(ms: number): void {
  sleptMs += ms;
  for (const look of waits) setTimeout(look);
}

/**
 * For what others are waiting for as well, such as the end of a wait that Telegram wants: it may last for months, and goes on
 * while the machine sleeps. Whoever waits for an answer takes a timer: there is none while everything stands still.
 */
export function startWait(ms: number, run: () => void): Disposable {
  const end = passedTime() + ms;
  let timer: ReturnType<typeof setTimeout>;
  const dispose = () => {
    clearTimeout(timer);
    waits.delete(look);
  };
  const look = () => {
    // Somebody may have ended it right after the machine woke up.
    if (!waits.has(look)) return;
    clearTimeout(timer);
    const left = end - passedTime();
    if (left > 0) timer = setTimeout(look, Math.min(left, longestTimerMs));
    else {
      dispose();
      run();
    }
  };
  waits.add(look);
  timer = setTimeout(look, Math.min(ms, longestTimerMs));
  return { dispose };
}

/** The same for whoever goes on afterwards. */
export function waitOut(ms: number): Promise<void> {
  return new Promise((resolve) => startWait(ms, resolve));
}
