import type { Disposable } from "../base/Disposable.ts";
import { DisposableStore } from "../base/Disposable.ts";

/** "inactive" is a window that is seen but not worked with, "paused" one that nobody sees. */
export type LifecycleState = "resumed" | "inactive" | "hidden" | "paused" | "detached";

export function lifecycleState(): LifecycleState {
  if (document.visibilityState === "hidden") return "paused";
  // True also while a frame inside the window, such as a mini app, has the keyboard.
  return document.hasFocus() ? "resumed" : "inactive";
}

const frameCheckMs = 250;

/** Calls the listener with each new state of the program's window. */
export function listenToLifecycle(listener: (state: LifecycleState) => void): Disposable {
  const store = new DisposableStore();
  let last = lifecycleState();
  const check = () => {
    const state = lifecycleState();
    if (state === last) return;
    last = state;
    listener(state);
  };
  // When the keyboard moves into a frame, the window loses it a moment before the frame has it.
  const checkSoon = () => setTimeout(check);
  const listen = (target: EventTarget, event: string, run: () => void) => {
    target.addEventListener(event, run);
    store.addCallback(() => target.removeEventListener(event, run));
  };
  listen(document, "visibilitychange", check);
  let frameCheck: ReturnType<typeof setInterval> | undefined;
  listen(window, "focus", () => {
    clearInterval(frameCheck);
    check();
  });
  listen(window, "blur", () => {
    checkSoon();
    clearInterval(frameCheck);
    // Nothing tells when the user leaves the window from within a frame, or comes back to it.
    if (window.length > 0) frameCheck = setInterval(check, frameCheckMs);
  });
  store.addCallback(() => clearInterval(frameCheck));
  return store;
}
