import { type KeyboardEvent, type ReactNode, useLayoutEffect, useRef } from "react";

interface ChoicesProps {
  role: "tablist" | "radiogroup";
  "aria-label": string;
  className?: string;
  children: ReactNode;
}

const steps: Record<string, number> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 };

/**
 * Tabs or radio buttons: the Tab key leads to the chosen one, the arrow keys choose its neighbours. A row of them may be
 * longer than the window; the chosen one comes into its middle.
 */
export function Choices(props: ChoicesProps) {
  const group = useRef<HTMLDivElement>(null);
  const shown = useRef<HTMLElement>(undefined);
  useLayoutEffect(() => {
    const items = itemsIn(group.current!);
    const chosen = items.find((item) => (item.ariaSelected ?? item.ariaChecked) === "true") ?? items[0];
    for (const item of items) item.tabIndex = item === chosen ? 0 : -1;
    if (chosen && chosen !== shown.current) showInMiddle(chosen, group.current!);
    shown.current = chosen;
  });
  // biome-ignore lint/a11y/noStaticElementInteractions: it has a role from outside
  return <div ref={group} onKeyDown={chooseWithArrows} {...props} />;
}

/** Without moving anything around the row. */
function showInMiddle(item: HTMLElement, row: HTMLElement): void {
  const left = item.offsetLeft - (item.offsetParent === row ? 0 : row.offsetLeft);
  row.scrollLeft = left - (row.clientWidth - item.offsetWidth) / 2;
}

function itemsIn(group: HTMLElement): HTMLElement[] {
  return [...group.querySelectorAll<HTMLElement>("[role=tab], [role=radio]")];
}

function chooseWithArrows(event: KeyboardEvent<HTMLElement>): void {
  const step = steps[event.key];
  const items = itemsIn(event.currentTarget);
  const at = items.indexOf(document.activeElement as HTMLElement);
  if (!step || at < 0 || event.ctrlKey || event.altKey || event.metaKey) return;
  event.preventDefault();
  const next = items.at((at + step) % items.length)!;
  next.focus();
  next.click();
}
