import { useVirtualizer } from "@tanstack/react-virtual";
import {
  type KeyboardEvent,
  type ReactNode,
  type Ref,
  useEffect,
  useId,
  useImperativeHandle,
  useRef,
  useState,
} from "react";
import { flushSync } from "react-dom";
import { Aim } from "../pressable/Aim.ts";
import { ShownBefore } from "../pressable/ShownBefore.ts";
import type { SeenRows } from "./commonShift.ts";
import { observeRect } from "./observeRect.ts";
import { steadyPlaces } from "./steadyPlaces.ts";
import { type ItemKey, useActiveItem } from "./useActiveItem.ts";
import { useFieldAbove } from "./useFieldAbove.ts";
import { useSteadyRows } from "./useSteadyRows.ts";
import styles from "./VirtualRows.module.css";

/** When less than this is left below, more is asked for. */
const nearEnd = 512;

export interface RowKeys {
  /** For a field above the list that hands its arrow keys on. */
  onKeyDown: (event: KeyboardEvent) => void;
  /** Moves to a row, as the arrow keys do. */
  goTo: (index: number) => void;
  /** Leaves the row that the keys went to. */
  reset: () => void;
}

interface VirtualRowsProps {
  /** Null until it is there. */
  scroller: HTMLElement | null;
  count: number;
  rowHeight: number;
  keyAt: (index: number) => ItemKey;
  children: (index: number) => ReactNode;
  onOpen: (index: number) => void;
  onMenu?: (index: number, row: Element) => void;
  /** The Delete key. */
  onDelete?: (index: number) => void;
  onNearEnd?: () => void;
  isSelected?: (index: number) => boolean;
  /** Rows are chosen by opening them, as many as the user likes. */
  isMultiple?: boolean;
  /** What a screen reader says of a row, when that isn't what can be read in it. */
  labelAt?: (index: number) => string | undefined;
  /** What else scrolls above the rows. */
  spaceAbove?: number;
  label: string;
  ref?: Ref<RowKeys>;
}

/** A list of rows of one height that draws only those in view, and can be walked by keyboard. */
export function VirtualRows(given: VirtualRowsProps) {
  const list = useRef<HTMLDivElement>(null);
  const seen = useRef<SeenRows>({ first: 0, keys: [] });
  const [held, setHeld] = useState<SeenRows | null>(null);
  const [shown] = useState(() => new ShownBefore<SeenRows>());
  useEffect(() => {
    const putBack = () => {
      flushSync(() => setHeld(shown.value!));
      return true;
    };
    const aim = new Aim(list.current!, () => setHeld(aim.isOn ? seen.current : null), putBack);
    return () => aim.dispose();
  }, [shown]);
  const props = held ? inPlaces(given, steadyPlaces(held, given.count, given.keyAt)) : given;
  const { scroller, count, rowHeight, keyAt, onOpen, onMenu, onNearEnd, spaceAbove = 0 } = props;
  const listId = useId();
  const rows = useVirtualizer({
    count,
    estimateSize: () => rowHeight,
    getScrollElement: () => scroller,
    observeElementRect: observeRect,
    overscan: 4,
    scrollMargin: spaceAbove,
  });
  const drawn = rows.getVirtualItems();
  useSteadyRows(rows, rowHeight, keyAt, seen, shown);
  const lastDrawn = drawn.at(-1)?.index ?? 0;
  const isNearEnd = (count - 1 - lastDrawn) * rowHeight < nearEnd;
  useEffect(() => {
    if (isNearEnd) onNearEnd?.();
  }, [isNearEnd, count, lastDrawn]);

  const idAt = (index: number) => `${listId}${keyAt(index)}`;
  const active = useActiveItem({
    count,
    keyAt,
    onOpen,
    onMenu:
      onMenu &&
      ((index) => {
        const row = document.getElementById(idAt(index));
        if (row) onMenu(index, row);
      }),
    onDelete: props.onDelete,
    reveal: (index) => scroller && revealRow(scroller, spaceAbove + index * rowHeight, rowHeight),
  });
  // A row far away is there only once the list has scrolled to it.
  const isDrawn = (row?: ItemKey) => drawn.some(({ index }) => keyAt(index) === row);
  const { markedIndex } = active;
  const isWalked = markedIndex >= 0;
  const marked = useRef({ index: -1, isDrawn: false });
  useEffect(() => {
    const before = marked.current;
    marked.current = { index: markedIndex, isDrawn: isDrawn(active.markedKey) };
    const isMoved = markedIndex >= 0 && markedIndex !== before.index;
    // A chat that is pinned from its menu goes far away, and the keyboard with it.
    if (isMoved && before.isDrawn && !marked.current.isDrawn) active.goTo(markedIndex);
  });
  const field = useFieldAbove(listId, isDrawn(active.markedKey) ? `${listId}${active.markedKey}` : undefined);
  useImperativeHandle(props.ref, () => ({
    onKeyDown: (event) => {
      field.current = event.target as Element;
      active.onKeyDown(event);
    },
    goTo: active.goTo,
    reset: () => active.setActive(null),
  }));

  return (
    <div
      ref={list}
      id={listId}
      role="listbox"
      aria-label={props.label}
      aria-multiselectable={props.isMultiple}
      aria-keyshortcuts={props.onDelete && "Delete"}
      tabIndex={0}
      className={styles.list}
      style={{ height: rows.getTotalSize() }}
      aria-activedescendant={isDrawn(active.activeKey) ? `${listId}${active.activeKey}` : undefined}
      onKeyDown={active.onKeyDown}
      onClick={({ target }) => {
        // A screen reader clicks the row itself, not what is drawn in it.
        const row = drawn.find(({ index }) => idAt(index) === (target as Element).id);
        if (row) onOpen(row.index);
      }}
      onFocus={(event) => {
        if (event.target !== event.currentTarget || !event.target.matches(":focus-visible")) return;
        active.goOn(rows.range?.startIndex ?? 0);
      }}
      onBlur={() =>
        active.activeKey !== undefined && active.setActive({ key: active.activeKey, isMarked: false })
      }
    >
      {drawn.map(({ index, start }) => {
        const key = keyAt(index);
        const isMarked = key === active.markedKey;
        const isSelected = props.isSelected?.(index) ?? false;
        return (
          // biome-ignore lint/a11y/useFocusableInteractive: the list keeps the focus, rows may go at any time
          <div
            key={key}
            id={idAt(index)}
            role="option"
            aria-label={props.labelAt?.(index)}
            // Where only one is chosen, the keys choose: nobody wants to hear of each row that it isn't.
            aria-selected={isWalked && !props.isMultiple ? isMarked : isSelected}
            aria-setsize={count}
            aria-posinset={index + 1}
            data-active={isMarked || undefined}
            className={styles.item}
            style={{ height: rowHeight, transform: `translateY(${start - spaceAbove}px)` }}
            onPointerDown={() => active.setActive({ key, isMarked: false })}
          >
            {props.children(index)}
          </div>
        );
      })}
    </div>
  );
}

/** The same rows in other places, some of which may be empty. */
function inPlaces(props: VirtualRowsProps, places: readonly (number | undefined)[]): VirtualRowsProps {
  const { keyAt, children, onOpen, onMenu, onDelete, isSelected, labelAt } = props;
  const at =
    <A extends unknown[], R>(use: (index: number, ...rest: A) => R) =>
    (place: number, ...rest: A) =>
      places[place] === undefined ? undefined : use(places[place], ...rest);
  return {
    ...props,
    count: places.length,
    keyAt: (place) => at(keyAt)(place) ?? `empty ${place}`,
    children: at(children),
    onOpen: at(onOpen),
    onMenu: onMenu && at(onMenu),
    onDelete: onDelete && at(onDelete),
    isSelected: isSelected && ((place) => at(isSelected)(place) ?? false),
    labelAt: labelAt && at(labelAt),
  };
}

/** What lies over the end of the list, such as the tab bar, covers only its padding. */
function revealRow(scroller: HTMLElement, top: number, height: number): void {
  const room = scroller.clientHeight - Number.parseFloat(getComputedStyle(scroller).paddingBottom);
  scroller.scrollTop = Math.min(top, Math.max(scroller.scrollTop, top + height - room));
}
