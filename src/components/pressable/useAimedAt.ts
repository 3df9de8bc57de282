import { useEffect, useRef, useState } from "react";
import { Aim } from "./Aim.ts";

/** What an element shows stays as it is while a hand is on its way to something there, and until that has hit. */
export function useAimedAt<T>(element: HTMLElement | null, value: T): T {
  const latest = useRef(value);
  const [held, setHeld] = useState<{ readonly value: T } | null>(null);
  useEffect(() => {
    latest.current = value;
  });
  useEffect(() => {
    if (!element) return;
    const aim = new Aim(element, () => setHeld(aim.isOn ? { value: latest.current } : null));
    return () => {
      aim.dispose();
      setHeld(null);
    };
  }, [element]);
  return held ? held.value : value;
}
