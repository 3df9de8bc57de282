import { observeElementRect, type Virtualizer } from "@tanstack/react-virtual";

/**
 * Under the app lock a list isn't in the page, and has no size there: it keeps the one it had. The library has given up
 * measured rows then, and gets them again.
 */
export function observeRect<T extends Element>(
  list: Virtualizer<T, Element>,
  tell: Parameters<typeof observeElementRect>[1],
) {
  return observeElementRect(list, (rect) => {
    const { scrollElement } = list;
    if (!scrollElement?.isConnected) return;
    tell(rect);
    for (const row of scrollElement.querySelectorAll("[data-index]")) list.measureElement(row);
  });
}
