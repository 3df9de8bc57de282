import { useVirtualizer } from "@tanstack/react-virtual";
import { type ReactNode, useEffect, useLayoutEffect, useRef } from "react";
import type { SeenRows } from "./commonShift.ts";
import styles from "./LazyRows.module.css";
import { observeRect } from "./observeRect.ts";
import { useSteadyRows } from "./useSteadyRows.ts";

interface LazyRowsProps {
  scroller: HTMLElement;
  label: string;
  count: number;
  /** What rows take that weren't drawn yet, or all when they aren't measured. */
  rowHeight: number;
  isMeasured?: boolean;
  keyAt: (index: number) => string | number;
  children: (index: number, isScrolling: boolean) => ReactNode;
  /** The end is near, and may be for as long as `loaded` stays the same. */
  onNearEnd: () => void;
  loaded: unknown;
}

/** Rows of a scrolled list; only those in view are in the document. */
export function LazyRows(props: LazyRowsProps) {
  const { scroller, count, rowHeight, isMeasured = false, keyAt, onNearEnd, loaded } = props;
  const rows = useVirtualizer({
    count,
    estimateSize: () => rowHeight,
    getScrollElement: () => scroller,
    observeElementRect: observeRect,
    getItemKey: keyAt,
    overscan: 3,
  });
  const drawn = rows.getVirtualItems();
  useSteadyRows(rows, rowHeight, keyAt, useRef<SeenRows>({ first: 0, keys: [] }));
  const last = drawn.at(-1)?.index ?? -1;
  const isNearEnd = (count - 1 - last) * rowHeight < 2 * scroller.clientHeight;
  useEffect(() => {
    if (isNearEnd) onNearEnd();
  }, [isNearEnd, loaded]);

  useLayoutEffect(() => rows.measure(), [rows, rowHeight]);

  return (
    <ul
      aria-label={props.label}
      className={styles.rows}
      style={{ height: isMeasured ? rows.getTotalSize() : count * rowHeight }}
    >
      {drawn.map(({ key, index, start }) => (
        <li
          key={key}
          ref={isMeasured ? rows.measureElement : undefined}
          data-index={isMeasured ? index : undefined}
          aria-setsize={count}
          aria-posinset={index + 1}
          className={styles.row}
          style={{ height: isMeasured ? undefined : rowHeight, transform: `translateY(${start}px)` }}
        >
          {props.children(index, rows.isScrolling)}
        </li>
      ))}
    </ul>
  );
}
