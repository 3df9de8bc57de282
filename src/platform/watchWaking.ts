import type { Disposable } from "../base/Disposable.ts";

/** So soon somebody who opens a laptop sees anything. */
const lookMs = 1000;
/** Clocks that are only put right move by less. */
const sleepMs = 5000;
const touches = ["pointermove", "pointerdown", "keydown"];

/** Tells at once that the machine was asleep. Whoever closes a laptop leaves, and no window hears of it. */
export function watchWaking(onWaking: () => void): Disposable {
  // The second one stands still meanwhile.
  const asleep = () => Date.now() - performance.now();
  let last = asleep();
  const look = () => {
    const now = asleep();
    const hasSlept = now - last > sleepMs;
    last = now;
    if (hasSlept) onWaking();
  };
  const end = new AbortController();
  const timer = setInterval(look, lookMs);
  for (const touch of touches)
    window.addEventListener(touch, look, { capture: true, passive: true, signal: end.signal });
  return {
    dispose: () => {
      clearInterval(timer);
      end.abort();
    },
  };
}
