import type { KeyboardEvent } from "react";

/** Walks the entries of a menu with the arrow keys; they may stand in rows. */
export function moveInMenu(event: KeyboardEvent<HTMLElement>, columns = 1): void {
  const items = [...event.currentTarget.querySelectorAll<HTMLElement>('[role="menuitem"]:enabled')];
  const at = items.indexOf(document.activeElement as HTMLElement);
  // From a row's end on to the next; over the last entry back to the first.
  const targets: Record<string, number> =
    columns === 1
      ? { ArrowDown: at + 1, ArrowUp: at - 1, Home: 0, End: -1 }
      : {
          ArrowRight: at + 1,
          ArrowLeft: at - 1,
          ArrowDown: Math.min(at + columns, items.length - 1),
          ArrowUp: Math.max(at - columns, 0),
          Home: 0,
          End: -1,
        };
  const target = targets[event.key];
  if (target === undefined) return;
  event.preventDefault();
  items.at(target % items.length)?.focus();
}
