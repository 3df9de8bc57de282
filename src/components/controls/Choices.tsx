import { type KeyboardEvent, type ReactNode, type RefObject, useLayoutEffect, useRef } from "react";

interface ChoicesProps {
  role: "tablist" | "radiogroup";
  "aria-label": string;
  className?: string;
  ref?: RefObject<HTMLDivElement | null>;
  children: ReactNode;
}

const steps: Record<string, number> = { ArrowRight: 1, ArrowDown: 1, ArrowLeft: -1, ArrowUp: -1 };

/** Tabs or radio buttons: the Tab key leads to the chosen one, the arrow keys choose its neighbours. */
export function Choices({ ref, ...rest }: ChoicesProps) {
  const own = useRef<HTMLDivElement>(null);
  const group = ref ?? own;
  useLayoutEffect(() => {
    const items = itemsIn(group.current!);
    const chosen = items.find((item) => (item.ariaSelected ?? item.ariaChecked) === "true") ?? items[0];
    for (const item of items) item.tabIndex = item === chosen ? 0 : -1;
  });
  // biome-ignore lint/a11y/noStaticElementInteractions: it has a role from outside
  return <div ref={group} onKeyDown={chooseWithArrows} {...rest} />;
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
