import { useLayoutEffect } from "react";

/** What another search finds begins at its top. */
export function useSearchTop(scroller: HTMLElement | null, shown: unknown): void {
  useLayoutEffect(() => {
    scroller?.scrollTo(0, 0);
  }, [scroller, shown]);
}
