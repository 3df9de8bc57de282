import type { Virtualizer } from "@tanstack/react-virtual";
import { type RefObject, useLayoutEffect, useReducer, useRef } from "react";
import type { ShownBefore } from "../pressable/ShownBefore.ts";
import { commonShift, type SeenRows } from "./commonShift.ts";
import type { ItemKey } from "./useActiveItem.ts";

/** Whoever reads further down goes on reading there when rows come, go or move above; at the top, new ones show. */
export function useSteadyRows(
  rows: Virtualizer<HTMLElement, Element>,
  rowHeight: number,
  keyAt: (index: number) => ItemKey,
  seen: RefObject<SeenRows>,
  shown?: ShownBefore<SeenRows>,
): void {
  const [, drawAgain] = useReducer((count: number) => count + 1, 0);
  /** Where each of the seen rows began. */
  const starts = useRef<readonly number[]>([]);
  const { count, scrollMargin } = rows.options;
  const before = seen.current;
  const shift = commonShift(before, count, keyAt);
  // Rows may differ in height: one that has moved with most of the others tells how far. Once they are drawn, the library
  // makes up for new ones that turn out higher or lower.
  const isAt = (key: ItemKey, index: number) => index >= 0 && index < count && keyAt(index) === key;
  const mover = before.keys.findIndex((key, offset) => isAt(key, before.first + offset + shift));
  const start = rows.measurementsCache[before.first + mover + shift]?.start ?? 0;
  const way = shift === 0 ? 0 : start - starts.current[mover]!;
  useLayoutEffect(() => {
    const { scrollElement, scrollOffset } = rows;
    const drawn = rows.getVirtualItems();
    seen.current = { first: drawn[0]?.index ?? 0, keys: drawn.map(({ index }) => keyAt(index)) };
    starts.current = drawn.map(({ start }) => start);
    shown?.show(seen.current);
    if (way === 0 || !scrollElement || (scrollOffset ?? 0) <= scrollMargin + rowHeight) return;
    scrollElement.scrollTop += way;
    // The browser tells of it only after it has drawn, without the rows that belong there.
    rows.scrollOffset = scrollElement.scrollTop;
    drawAgain();
  });
}
