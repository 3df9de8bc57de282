import { type RefObject, useLayoutEffect, useRef } from "react";

/** For what stands in a list item: when that goes while it has the keyboard, the next item gets it. */
export function useFocusHeir<E extends HTMLElement>(): RefObject<E | null> {
  const element = useRef<E>(null);
  useLayoutEffect(() => {
    const item = element.current!.closest("li")!;
    return () => {
      if (!item.contains(document.activeElement)) return;
      const neighbour = item.nextElementSibling ?? item.previousElementSibling;
      const heir =
        neighbour?.querySelector("button") ?? item.parentElement?.closest<HTMLElement>("[tabindex]");
      heir?.focus({ preventScroll: true });
    };
  }, []);
  return element;
}
