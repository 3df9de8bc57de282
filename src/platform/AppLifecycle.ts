import type { Disposable } from "../base/Disposable.ts";
import { Listeners } from "../base/Listeners.ts";
import { browserDialog } from "./browserDialog.ts";

/**
 * "inactive" is a window that is seen but not worked with, "paused" one that nobody sees. While its user is "choosing", a
 * dialog of the browser's own has the keyboard.
 */
export type LifecycleState = "resumed" | "choosing" | "inactive" | "hidden" | "paused" | "detached";

/**
 * For such a moment nothing has the keyboard, though nobody left: as it moves into a frame, with Tab from the last control
 * to the first, or while the window before this one closes.
 */
const gapMs = 100;
const lookMs = 250;

const listeners = new Listeners<LifecycleState>();
/** As all listeners know it. */
let known: LifecycleState;
let following: Disposable | undefined;

export function lifecycleState(): LifecycleState {
  return following ? known : lifecycleNow();
}

/** Also in a gap: for news that reach whoever leaves right then, and that nobody would tell of later. */
export function lifecycleNow(): LifecycleState {
  if (document.visibilityState === "hidden") return "paused";
  // True also while a frame inside the window, such as a mini app, has the keyboard.
  if (document.hasFocus()) return "resumed";
  return browserDialog.isOpen ? "choosing" : "inactive";
}

/** Calls the listener with each new state of the program's window. */
export function listenToLifecycle(listener: (state: LifecycleState) => void): Disposable {
  following ??= follow();
  const listening = listeners.add(listener);
  return {
    dispose: () => {
      listening.dispose();
      if (!listeners.isEmpty) return;
      following?.dispose();
      following = undefined;
    },
  };
}

/** Events make it quick. But nothing tells of some returns, nor when the user leaves from within a frame. */
function follow(): Disposable {
  known = lifecycleNow();
  let next: ReturnType<typeof setTimeout>;
  const check = (hasWaited: boolean) => {
    const state = lifecycleNow();
    const mayBeGap = known === "resumed" && state === "inactive" && !hasWaited;
    clearTimeout(next);
    next = setTimeout(check, mayBeGap ? gapMs : lookMs, mayBeGap);
    if (mayBeGap || state === known) return;
    known = state;
    listeners.tell(state);
  };
  const end = new AbortController();
  const onEvent = () => check(false);
  document.addEventListener("visibilitychange", onEvent, end);
  window.addEventListener("focus", onEvent, end);
  window.addEventListener("blur", onEvent, end);
  next = setTimeout(check, lookMs, false);
  return {
    dispose: () => {
      end.abort();
      clearTimeout(next);
    },
  };
}
