/*
 * Lays sections of items out as square cells, drawing just the rows near the view and the one with
 * the current cell. The sections are first flattened into rows, where a title takes a row of its
 * own. The measured width gives the side of a cell, and the side gives the virtualizer its row
 * heights, so there are no rows before the first measurement. Arrow keys and taps both set the
 * current cell, an index that runs through all sections, and after an arrow key the focus follows
 * once the cell is drawn.
 */
import { defaultRangeExtractor, useVirtualizer } from "@tanstack/react-virtual";
import { type KeyboardEvent, type ReactNode, useEffect, useLayoutEffect, useRef, useState } from "react";
import { watchSize } from "../../../base/watchSize.ts";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { observeRect } from "../../../components/rows/observeRect.ts";
import styles from "./panels.module.css";

interface Section<T> {
  readonly title?: string;
  readonly items: readonly T[];
}

interface CellGridProps<T> {
  sections: readonly Section<T>[];
  columns: number;
  /** Between the cells. */
  gap?: number;
  /** Tells the items of a row apart: a press belongs to one of them, wherever it goes. */
  keyOf: (item: T) => string | number;
  /** What a cell is, read out. */
  label: (item: T) => string;
  draw: (item: T) => ReactNode;
  onPick: (item: T) => void;
}

/**
 * Either a title without items, or up to one line of items without a title.
 */
interface GridRow<T> {
  readonly title?: string;
  /** The place of its first cell among all. */
  readonly first: number;
  readonly items: readonly T[];
}

/**
 * Used for the estimate and for the drawn row alike: if the two differed, the rows below a title
 * would overlap it or leave a hole.
 */
const titleHeight = 32;
const inset = 8;
/** Larger cells would show no more. */
const widest = 480;

/** Square cells in rows; only those near the view are in the document. Arrow keys go from cell to cell. */
export function CellGrid<T>(props: CellGridProps<T>) {
  const { sections, columns, gap = 0, keyOf, label, draw, onPick } = props;
  const scroller = useRef<HTMLDivElement>(null);
  const [side, setSide] = useState(0);
  /** The cell that the Tab key comes to. */
  const [current, setCurrent] = useState(0);
  // Set by an arrow key and cleared by the effect that moves the focus. Without it the grid would
  // take the focus from the input field as soon as it appears.
  const isMoving = useRef(false);
  const rows = rowsOf(sections, columns);
  const count = sections.reduce((sum, { items }) => sum + items.length, 0);
  // A title row covers no cells, so it can't match, though it shares its first with the row below
  // it. With no items at all this is -1.
  const currentRow = rows.findIndex(({ first, items }) => current >= first && current < first + items.length);
  const grid = useVirtualizer({
    count: side > 0 ? rows.length : 0,
    getScrollElement: () => scroller.current,
    observeElementRect: observeRect,
    // A row of cells counts the gap below it as part of its height.
    estimateSize: (index) => (rows[index]!.title === undefined ? side + gap : titleHeight),
    paddingStart: inset,
    paddingEnd: inset,
    overscan: 2,
    // The cell that has the keyboard keeps it when it is scrolled away.
    rangeExtractor: (range) =>
      currentRow < 0
        ? defaultRangeExtractor(range)
        : [...new Set([...defaultRangeExtractor(range), currentRow])].sort((a, b) => a - b),
  });

  useLayoutEffect(() => {
    const element = scroller.current!;
    const measure = () => {
      // With 8 columns, no gap and a width of 400, the side is (400 - 16) / 8 = 48. From a width
      // of 480 on it stays at 464 / 8 = 58.
      const width = Math.min(element.clientWidth, widest) - 2 * inset;
      setSide((width - (columns - 1) * gap) / columns);
    };
    const sizes = watchSize(element, measure);
    measure();
    return () => sizes.dispose();
  }, [columns, gap]);
  // The virtualizer remembers row heights, so it has to drop them when the side changes, or the
  // rows would stay at their old places.
  useLayoutEffect(() => grid.measure(), [grid, side]);
  useEffect(() => {
    if (!isMoving.current) return;
    isMoving.current = false;
    // The cell is in the document even when it lies outside the view, because the range always
    // includes the current row.
    scroller.current!.querySelector<HTMLElement>(`[data-cell="${current}"]`)?.focus();
  }, [current]);

  const onKeyDown = (event: KeyboardEvent) => {
    // Where text runs from right to left, the right arrow leads to the cell before.
    const step = stepOf(event.key, columns, getComputedStyle(event.currentTarget).direction === "rtl");
    if (!step || event.ctrlKey || event.altKey || event.metaKey) return;
    event.preventDefault();
    isMoving.current = true;
    // Held within the cells: with 20 of them in 8 columns, Down from 15 would be 23 and becomes
    // 19. The step counts items and not places on the screen, so the column can shift after a
    // short row: if the first section has 10 items, Down from 5 leads to 13, the fourth cell of
    // the next section.
    setCurrent(Math.min(count - 1, Math.max(0, current + step)));
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it hears the keys that its cells leave over
    <div ref={scroller} className={styles.scroller} onKeyDown={onKeyDown}>
      <div className={styles.cells} style={{ height: grid.getTotalSize(), maxWidth: widest - 2 * inset }}>
        {grid.getVirtualItems().map(({ index, start }) => {
          const { title, first, items } = rows[index]!;
          return (
            <div
              key={index}
              className={styles.row}
              style={{
                transform: `translateY(${start}px)`,
                gridTemplateColumns: `repeat(${columns}, ${side}px)`,
                gridAutoRows: title === undefined ? side : titleHeight,
                columnGap: gap,
              }}
            >
              {title !== undefined && <h3 className={styles.title}>{title}</h3>}
              {items.map((item, column) => (
                <Pressable
                  key={keyOf(item)}
                  className={styles.cell}
                  label={label(item)}
                  data-cell={first + column}
                  tabIndex={first + column === current ? 0 : -1}
                  onTap={() => {
                    setCurrent(first + column);
                    onPick(item);
                  }}
                >
                  {draw(item)}
                </Pressable>
              ))}
            </div>
          );
        })}
      </div>
    </div>
  );
}

/**
 * Two titled sections of 10 and 3 items in 8 columns become five rows: a title, the cells from 0,
 * those from 8, a title, and the cells from 10. Each section begins a new row, while the count of
 * cells goes on.
 */
function rowsOf<T>(sections: readonly Section<T>[], columns: number): GridRow<T>[] {
  const rows: GridRow<T>[] = [];
  let first = 0;
  for (const { title, items } of sections) {
    if (title !== undefined) rows.push({ title, first, items: [] });
    for (let start = 0; start < items.length; start += columns)
      rows.push({ first: first + start, items: items.slice(start, start + columns) });
    first += items.length;
  }
  return rows;
}

/**
 * Gives 0 for a key that doesn't move, which the caller leaves alone.
 */
function stepOf(key: string, columns: number, isRightToLeft: boolean): number {
  const ahead = isRightToLeft ? -1 : 1;
  if (key === "ArrowRight") return ahead;
  if (key === "ArrowLeft") return -ahead;
  if (key === "ArrowDown") return columns;
  return key === "ArrowUp" ? -columns : 0;
}
