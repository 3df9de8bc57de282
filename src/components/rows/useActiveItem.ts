import { type KeyboardEvent, useState } from "react";

export type ItemKey = string | number;

interface ActiveItemOptions {
  readonly count: number;
  /** An item keeps its key wherever it moves. */
  readonly keyAt: (index: number) => ItemKey;
  readonly onOpen: (index: number) => void;
  readonly onMenu?: (index: number) => void;
  readonly onDelete?: (index: number) => void;
  /** Brings the item into view. */
  readonly reveal: (index: number) => void;
}

interface ActiveItem {
  readonly key: ItemKey;
  /** The user walks by keyboard, and must see where. */
  readonly isMarked: boolean;
}

const page = 8;

/** Lets the arrow keys walk through a list whose rows come and go: the focus stays outside of them. */
export function useActiveItem({ count, keyAt, onOpen, onMenu, onDelete, reveal }: ActiveItemOptions) {
  const [active, setActive] = useState<ActiveItem | null>(null);

  const activeIndex = () => {
    for (let index = 0; active && index < count; index++) if (keyAt(index) === active.key) return index;
    return -1;
  };
  const goTo = (index: number) => {
    if (count === 0) return;
    const target = Math.min(Math.max(index, 0), count - 1);
    setActive({ key: keyAt(target), isMarked: true });
    reveal(target);
  };
  /** From where the keys were, or else from the given item. */
  const goOn = (first: number) => {
    const at = activeIndex();
    goTo(at < 0 ? first : at);
  };
  const actOn = (act: (index: number) => void) => {
    const index = activeIndex();
    if (index >= 0) act(index);
  };
  const keys: Readonly<Record<string, (() => void) | undefined>> = {
    ArrowDown: () => goTo(activeIndex() + 1),
    ArrowUp: () => goTo((activeIndex() < 0 ? count : activeIndex()) - 1),
    PageDown: () => goTo(activeIndex() + page),
    PageUp: () => goTo(activeIndex() - page),
    Home: () => goTo(0),
    End: () => goTo(count - 1),
    Enter: () => actOn(onOpen),
    " ": () => actOn(onOpen),
    ContextMenu: onMenu && (() => actOn(onMenu)),
    Delete: onDelete && (() => actOn(onDelete)),
  };
  return {
    activeKey: active?.key,
    markedKey: active?.isMarked ? active.key : undefined,
    markedIndex: active?.isMarked ? activeIndex() : -1,
    setActive,
    goTo,
    goOn,
    onKeyDown(event: KeyboardEvent) {
      const { target, key } = event;
      if (event.altKey || event.ctrlKey || event.metaKey) return;
      const run = keys[key === "F10" && event.shiftKey ? "ContextMenu" : key];
      // From a field, Enter means the row that its arrow keys went to, not one that was clicked before.
      const isForField =
        target instanceof HTMLInputElement &&
        (["Home", "End", " ", "Delete"].includes(key) || (key === "Enter" && !active?.isMarked));
      const isForTarget = target instanceof HTMLButtonElement || isForField;
      if (!run || isForTarget) return;
      event.preventDefault();
      run();
    },
  };
}
