import type { Disposable } from "../base/Disposable.ts";
import { DisposableStore } from "../base/Disposable.ts";

/** "inactive" is a window that is seen but not worked with, "paused" one that nobody sees. */
export type LifecycleState = "resumed" | "inactive" | "hidden" | "paused" | "detached";

export function lifecycleState(): LifecycleState {
  if (document.visibilityState === "hidden") return "paused";
  // True also while a frame inside the window, such as a mini app, has the keyboard.
  return document.hasFocus() ? "resumed" : "inactive";
}

/**
 * For such a moment nothing has the keyboard, though nobody left: as it moves into a frame, with Tab from the last control
 * to the first, or while the window before this one closes.
 */
const gapMs = 100;
const lookMs = 250;

/** Calls the listener with each new state of the program's window. */
export function listenToLifecycle(listener: (state: LifecycleState) => void): Disposable {
  const store = new DisposableStore();
  let last = lifecycleState();
  let next: ReturnType<typeof setTimeout> | undefined;
  const check = () => {
    const state = lifecycleState();
    if (state === last) return;
    last = state;
    listener(state);
  };
  // Nothing tells of some returns, nor when the user leaves from within a frame.
  const keepLooking = () => {
    next = setTimeout(keepLooking, lookMs);
    check();
  };
  const listen = (target: EventTarget, event: string, run: () => void) => {
    target.addEventListener(event, run);
    store.addCallback(() => target.removeEventListener(event, run));
  };
  listen(document, "visibilitychange", check);
  listen(window, "focus", () => {
    clearTimeout(next);
    check();
  });
  listen(window, "blur", () => {
    clearTimeout(next);
    next = setTimeout(keepLooking, gapMs);
  });
  store.addCallback(() => clearTimeout(next));
  return store;
}
