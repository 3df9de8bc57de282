import { useLayoutEffect, useRef } from "react";
import type { ChatMessage } from "../../records/ChatMessage.ts";

interface Grid {
  readonly scroller: HTMLElement;
  readonly items: readonly ChatMessage[];
  readonly columns: number;
  readonly rowHeight: number;
  /** Another search begins with a full row. */
  readonly search: unknown;
}

/**
 * Gives the place of a grid's first picture, 0 to begin with. Whoever looks further down keeps each picture where it is
 * when others come or go above: the first row may begin with empty places then.
 */
export function useGridPlaces(grid: Grid): number {
  const { scroller, items, columns, rowHeight, search } = grid;
  const last = useRef({ ...grid, start: 0 });
  const before = last.current;
  const isSame = before.search === search && before.columns === columns;
  let { start } = before;
  if (!isSame) start = 0;
  else if (before.items !== items) {
    const isAtTop = scroller.scrollTop <= rowHeight;
    start = isAtTop ? 0 : start - wayOf(before.items, items, firstInView(before));
  }
  useLayoutEffect(() => {
    last.current = { ...grid, start };
    if (before.rowHeight === rowHeight) return;
    // Whoever turns the device goes on with the same pictures.
    const first = firstInView(before);
    const row = Math.floor((start + first) / columns) - Math.floor(start / columns);
    if (first > 0) scroller.scrollTop = row * rowHeight;
  });
  return start;
}

function firstInView({ scroller, columns, rowHeight, start }: Grid & { start: number }): number {
  const row = Math.floor(scroller.scrollTop / rowHeight) + Math.floor(start / columns);
  return Math.max(0, row * columns - start);
}

/** How far the first of these pictures that is still there has moved down the list. */
function wayOf(before: readonly ChatMessage[], items: readonly ChatMessage[], first: number): number {
  for (const [offset, { chatId, id }] of before.slice(first, first + 100).entries()) {
    const index = items.findIndex((item) => item.id === id && item.chatId === chatId);
    if (index >= 0) return index - first - offset;
  }
  return 0;
}
