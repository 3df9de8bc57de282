import { useLayoutEffect, useState } from "react";
import { watchSize } from "./watchSize.ts";

/** The element's inner width or height in layout pixels, as it changes; 0 without an element. */
export function useLength(element: HTMLElement | null, side: "clientWidth" | "clientHeight"): number {
  const [length, setLength] = useState(0);
  useLayoutEffect(() => {
    if (!element) return;
    const measure = () => setLength(element[side]);
    const sizes = watchSize(element, measure);
    measure();
    return () => sizes.dispose();
  }, [element, side]);
  return length;
}
