import type { KeyboardEvent } from "react";

/**
 * Walks the entries of a menu with the arrow keys. Where they stand in rows, those up and down go on in the next column:
 * so whoever doesn't see the rows comes by every entry.
 */
export function moveInMenu(event: KeyboardEvent<HTMLElement>): void {
  const items = [...event.currentTarget.querySelectorAll<HTMLElement>('[role^="menuitem"]:enabled')];
  const at = items.indexOf(document.activeElement as HTMLElement);
  const byColumn = inColumns(items);
  const atInColumns = byColumn.indexOf(items[at]!);
  const targets: Record<string, HTMLElement | undefined> = {
    ArrowRight: items[(at + 1) % items.length],
    ArrowLeft: items.at(at - 1),
    ArrowDown: byColumn[(atInColumns + 1) % items.length],
    ArrowUp: byColumn.at(atInColumns - 1),
    Home: items[0],
    End: items.at(-1),
  };
  const target = targets[event.key];
  if (!target) return;
  event.preventDefault();
  target.focus();
}

function inColumns(items: readonly HTMLElement[]): readonly HTMLElement[] {
  let column = -1;
  let left = Number.NEGATIVE_INFINITY;
  const placed = items.map((item) => {
    const next = item.getBoundingClientRect().left;
    column = next > left ? column + 1 : 0;
    left = next;
    return { item, column };
  });
  return placed.toSorted((a, b) => a.column - b.column).map(({ item }) => item);
}
