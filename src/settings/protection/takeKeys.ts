import type { Disposable } from "../../base/Disposable.ts";

/**
 * Hands every key to `onKey` and to nothing else. One that is still down at the end isn't heard of either until it is let
 * go: it belongs to what it was pressed for. `onFree` tells that none is any more.
 */
export function takeKeys(onKey: (event: KeyboardEvent) => void, onFree: () => void): Disposable {
  const down = new Set<string>();
  const listening = new AbortController();
  let isOver = false;
  const endSoon = () => {
    if (!isOver || down.size > 0) return;
    listening.abort();
    onFree();
  };
  const options = { capture: true, signal: listening.signal };
  const onKeyDown = (event: KeyboardEvent) => {
    if (isOver && !(event.repeat && down.has(event.code))) return;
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
    endSoon();
  };
  window.addEventListener("keydown", onKeyDown, options);
  window.addEventListener("keyup", onKeyUp, options);
  window.addEventListener("blur", onBlur, options);
  return {
    dispose: () => {
      isOver = true;
      endSoon();
    },
  };
}
