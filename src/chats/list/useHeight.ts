/*
 * Measures an element and renders again when its height changes.
 */
import { type RefObject, useLayoutEffect, useState } from "react";

/** The element's height in layout pixels, as it changes. */
export function useHeight(element: RefObject<HTMLElement | null>): number {
  const [height, setHeight] = useState(0);
  useLayoutEffect(() => {
    // The element must be mounted by now. Measuring in a layout effect replaces the initial 0
    // before the browser paints.
    const watched = element.current!;
    const measure = () => setHeight(watched.clientHeight);
    const observer = new ResizeObserver(measure);
    observer.observe(watched);
    measure();
    return () => observer.disconnect();
  }, [element]);
  return height;
}
