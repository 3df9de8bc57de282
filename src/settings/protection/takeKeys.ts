import type { Disposable } from "../../base/Disposable.ts";

/**
 * Hands every key to `onKey` and to nothing else. One that is still down at the end isn't heard of either until it is let
 * go: it belongs to what it was pressed for. So does an Enter that comes next within `lateEnterMs`, from whoever ends with it
 * what was over already. `onFree` tells that no key is down any more.
 */
export function takeKeys(
  onKey: (event: KeyboardEvent) => void,
  { lateEnterMs, onFree }: { lateEnterMs: () => number; onFree: () => void },
): Disposable {
  const down = new Set<string>();
  const listening = new AbortController();
  let isOver = false;
  let isFree = false;
  let enterUntil = 0;
  const endSoon = () => {
    if (!isOver || down.size > 0) return;
    if (enterUntil === 0) listening.abort();
    if (isFree) return;
    isFree = true;
    onFree();
  };
  const awaitNothing = () => {
    enterUntil = 0;
    endSoon();
  };
  const options = { capture: true, signal: listening.signal };
  const onKeyDown = (event: KeyboardEvent) => {
    const isHeld = event.repeat && down.has(event.code);
    if (isOver && !isHeld) {
      const isLateEnter = event.key === "Enter" && event.timeStamp < enterUntil;
      enterUntil = 0;
      if (!isLateEnter) return endSoon();
    }
    event.stopImmediatePropagation();
    down.add(event.code);
    if (isOver) event.preventDefault();
    else onKey(event);
  };
  const onKeyUp = (event: KeyboardEvent) => {
    if (down.delete(event.code)) event.stopImmediatePropagation();
    endSoon();
  };
  // Once the window has lost the keyboard, nobody here is told that a key is let go.
  const onBlur = ({ target }: FocusEvent) => {
    if (target !== window) return;
    down.clear();
    awaitNothing();
  };
  window.addEventListener("keydown", onKeyDown, options);
  window.addEventListener("keyup", onKeyUp, options);
  window.addEventListener("blur", onBlur, options);
  window.addEventListener("pointerdown", awaitNothing, options);
  return {
    dispose: () => {
      isOver = true;
      const wasEnter = [...down].some((code) => code.endsWith("Enter"));
      if (!wasEnter) enterUntil = performance.now() + lateEnterMs();
      endSoon();
    },
  };
}
