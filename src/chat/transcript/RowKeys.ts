import type { KeyboardEvent as ReactKeyboardEvent, RefObject } from "react";
import type { RowElements } from "./RowElements.ts";
import { RowFocus } from "./RowFocus.ts";
import type { ScrollAnchor } from "./ScrollAnchor.ts";
import type { TranscriptRow } from "./TranscriptRow.ts";

/** A row that is higher than the view moves by at most this share of it. */
const largestStep = 0.8;
/** Less than this of a row isn't worth a step. */
const smallestStep = 16;

interface KeyedList {
  readonly rows: readonly TranscriptRow<unknown>[];
  /** Where a row begins and ends at the edges of the view. */
  readonly edges: { readonly top: number; readonly bottom: number };
  show(anchor: ScrollAnchor): void;
  goToEnd(): void;
  /** What moves the rows then is the reader's hand. */
  step(isUp: boolean, move: () => void): void;
}

/** Moves through the rows of a list with arrows, Home and End. */
export class RowKeys {
  constructor(
    private readonly scroller: RefObject<HTMLElement | null>,
    private readonly drawn: RowElements,
    private readonly focus: RowFocus,
    private readonly list: KeyedList,
  ) {}

  readonly onKeyDown = (event: KeyboardEvent | ReactKeyboardEvent): void => {
    if (event.defaultPrevented || event.ctrlKey || event.shiftKey || event.altKey || event.metaKey) return;
    if (RowFocus.keepsArrows(event.target as Element)) return;
    const { key } = event;
    if (key === "Home" || key === "End") this.goToEnd(key === "Home" ? -1 : 1);
    else if (key !== "ArrowUp" && key !== "ArrowDown") return;
    else if (!this.step(key === "ArrowUp" ? -1 : 1)) return;
    event.preventDefault();
  };

  /** The browser would aim for where an end was when the key was pressed. */
  private goToEnd(step: 1 | -1): void {
    const { list, focus } = this;
    const [first] = list.rows;
    list.step(step === -1, () => {
      if (step === 1) list.goToEnd();
      else if (first) list.show({ row: first.id, top: list.edges.top });
    });
    const row = focus.end(step);
    if (row !== undefined) focus.activate(row);
  }

  /** Shows more of the active row, or the next one. False when there is none. */
  private step(step: 1 | -1): boolean {
    const { current } = this.focus;
    const box = current === undefined ? undefined : this.drawn.boxOf(current);
    const { top, bottom } = this.list.edges;
    const hidden = box ? (step === 1 ? box.bottom - bottom : top - box.top) : 0;
    if (hidden > smallestStep && box!.bottom > 0 && box!.top < bottom) {
      this.scroller.current!.scrollTop += step * Math.min(hidden, largestStep * bottom);
      return true;
    }
    const row = this.focus.next(step);
    if (row === undefined) return false;
    this.focus.activate(row);
    this.bringIn(row, step);
    return true;
  }

  /** Shows a row that is drawn whole, or its beginning in the direction of the reader. */
  private bringIn(row: string, step: 1 | -1): void {
    const { list } = this;
    const { top, bottom } = this.drawn.boxOf(row)!;
    const highest = list.edges.top;
    const lowest = list.edges.bottom - (bottom - top);
    if (top >= highest && top <= lowest) return;
    const isHigh = lowest < highest;
    const isLast = row === list.rows.at(-1)!.id && !isHigh;
    const anchor = isLast ? "end" : { row, top: isHigh === (step === 1) ? highest : lowest };
    list.step(step === -1, () => list.show(anchor));
  }
}
