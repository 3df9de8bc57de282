import type { Virtualizer } from "@tanstack/react-virtual";
import { type RefObject, useLayoutEffect, useReducer } from "react";
import type { ShownBefore } from "../pressable/ShownBefore.ts";
import { commonShift, type SeenRows } from "./commonShift.ts";
import type { ItemKey } from "./useActiveItem.ts";

/** Whoever reads further down goes on reading there when rows come, go or move above; at the top, new ones show. */
export function useSteadyRows(
  rows: Virtualizer<HTMLElement, Element>,
  rowHeight: number,
  keyAt: (index: number) => ItemKey,
  seen: RefObject<SeenRows>,
  shown: ShownBefore<SeenRows>,
): void {
  const [, drawAgain] = useReducer((count: number) => count + 1, 0);
  useLayoutEffect(() => {
    const { scrollElement, scrollOffset } = rows;
    const { count, scrollMargin } = rows.options;
    const shift = commonShift(seen.current, count, keyAt);
    const drawn = rows.getVirtualItems();
    seen.current = { first: drawn[0]?.index ?? 0, keys: drawn.map(({ index }) => keyAt(index)) };
    shown.show(seen.current);
    if (shift === 0 || !scrollElement || (scrollOffset ?? 0) <= scrollMargin + rowHeight) return;
    scrollElement.scrollTop += shift * rowHeight;
    // The browser tells of it only after it has drawn, without the rows that belong there.
    rows.scrollOffset = scrollElement.scrollTop;
    drawAgain();
  });
}
