import { type RefObject, useLayoutEffect, useRef } from "react";

/** For what may go while it has the keyboard: the next list item gets it or, where there is none, the page. */
export function useFocusHeir<E extends HTMLElement>(): RefObject<E | null> {
  const element = useRef<E>(null);
  useLayoutEffect(() => {
    const item = element.current!.closest("li") ?? element.current!;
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
