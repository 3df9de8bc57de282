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
/** How often it looks where the browser tells of nothing, and elsewhere: a window that rests wakes the processor seldom. */
const lookMs = 250;
const restMs = 5000;
/** The document may hear later than the window who has the keyboard. */
const looksAfterNews = 12;
const news = ["visibilitychange", "focus", "blur", "pointerdown", "keydown"];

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

/** Events make it quick. But nothing tells when the user leaves from within a frame or a dialog, or comes back there. */
function follow(): Disposable {
  known = lifecycleNow();
  let next: ReturnType<typeof setTimeout>;
  let looks = looksAfterNews;
  const check = (hasWaited: boolean) => {
    const state = lifecycleNow();
    const mayBeGap = known === "resumed" && state === "inactive" && !hasWaited;
    looks -= 1;
    const isTold = looks < 0 && window.length === 0 && state !== "choosing";
    clearTimeout(next);
    next = setTimeout(check, mayBeGap ? gapMs : isTold ? restMs : lookMs, mayBeGap);
    if (mayBeGap || state === known) return;
    known = state;
    listeners.tell(state);
  };
  const end = new AbortController();
  const onNews = () => {
    looks = looksAfterNews;
    check(false);
  };
  for (const name of news) window.addEventListener(name, onNews, { capture: true, signal: end.signal });
  next = setTimeout(check, lookMs, false);
  return {
    dispose: () => {
      end.abort();
      clearTimeout(next);
    },
  };
}
