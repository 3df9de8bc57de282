/*
 * Moves a scroller frame by frame, fast at first and slower toward the end, and returns a handle
 * that halts it. Arrival, a user event and `dispose` share one `stop`, which cancels the awaited
 * frame and takes the listeners away.
 */
import type { Disposable } from "../../base/Disposable.ts";
import { prefersStillness } from "../../base/prefersStillness.ts";

/** Scrolls to an offset, the longer the farther it is, or at once for whoever wants no movement. Touching the list ends it. */
export function animateScroll(scroller: HTMLElement, offset: number): Disposable {
  const start = scroller.scrollTop;
  const target = Math.min(Math.max(offset, 0), scroller.scrollHeight - scroller.clientHeight);
  const distance = target - start;
  let frame = 0;
  const stop = () => {
    cancelAnimationFrame(frame);
    for (const type of userEvents) scroller.removeEventListener(type, stop);
  };
  if (Math.abs(distance) < 1 || prefersStillness().matches) {
    scroller.scrollTop = target;
    return { dispose: stop };
  }
  // 1000 px take 440 ms; 100 px would come to 242 and are raised to 260, 2000 px to 660 and are
  // cut to 520.
  const duration = Math.round(Math.min(520, Math.max(260, 220 + 0.22 * Math.abs(distance))));
  const began = performance.now();
  const step = (now: number) => {
    // A frame's timestamp can lie before `began`, hence the lower bound.
    const progress = Math.min(1, Math.max(0, (now - began) / duration));
    scroller.scrollTop = start + distance * (1 - (1 - progress) ** 3);
    if (progress < 1) frame = requestAnimationFrame(step);
    else stop();
  };
  for (const type of userEvents) scroller.addEventListener(type, stop, { passive: true });
  frame = requestAnimationFrame(step);
  return { dispose: stop };
}

const userEvents = ["wheel", "touchstart", "pointerdown"] as const;
