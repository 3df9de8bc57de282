import { useEffect, useRef, useState } from "react";

/** A finger's tap becomes a click only a little after the finger has left. */
const clickWaitMs = 100;

/**
 * Gives the value of the moment at which the pointer went down until it has left again: what is pressed
 * must not be exchanged for something else under the pointer.
 */
export function usePressedStill<T>(value: T) {
  const latest = useRef(value);
  const [held, setHeld] = useState<{ value: T } | null>(null);
  useEffect(() => {
    latest.current = value;
  });
  useEffect(() => {
    if (!held) return;
    let timer = 0;
    const release = ({ type }: Event) => {
      clearTimeout(timer);
      timer = window.setTimeout(() => setHeld(null), type === "click" ? 0 : clickWaitMs);
    };
    for (const type of releases) window.addEventListener(type, release, true);
    return () => {
      clearTimeout(timer);
      for (const type of releases) window.removeEventListener(type, release, true);
    };
  }, [held]);
  return { value: held ? held.value : value, onPointerDownCapture: () => setHeld({ value: latest.current }) };
}

const releases = ["pointerup", "click", "pointercancel", "blur"] as const;
