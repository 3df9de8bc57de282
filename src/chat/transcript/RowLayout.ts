import { changedPart } from "../../base/changedPart.ts";
import type { TranscriptRow } from "./TranscriptRow.ts";

/** The rows from `first` up to, but not including, `end`. */
export interface RowRange {
  readonly first: number;
  readonly end: number;
}

type Rows = readonly TranscriptRow<unknown>[];

/** Where each row lies: measured heights where there are some, estimates for the rest. */
export class RowLayout {
  private rows: Rows = [];
  /** Where each row stands, counted from `origin`: that stays the same when rows come before it. */
  private readonly indexes = new Map<string, number>();
  private origin = 0;
  private readonly measured = new Map<string, number>();
  private heights = new Float64Array(0);
  /** `offsets[i]` is where row `i` begins; one more than there are rows. */
  private offsets = new Float64Array(1);
  /** The offsets after this one are out of date. */
  private validTo = 0;
  private width = 0;

  /** Heights belong to a width: at another one all are estimated anew. */
  update(rows: Rows, width: number): void {
    if (rows === this.rows && width === this.width) return;
    if (width !== this.width) {
      this.measured.clear();
      this.change(this.rows, [], width);
    }
    this.change(this.rows, rows, width);
  }

  private change(old: Rows, rows: Rows, width: number): void {
    const { start, oldEnd, newEnd } = changedPart(old, rows);
    const { heights } = this;
    for (let index = start; index < oldEnd; index++) this.indexes.delete(old[index]!.id);
    this.rows = rows;
    this.width = width;
    this.heights = new Float64Array(rows.length);
    this.heights.set(heights.subarray(0, start));
    this.heights.set(heights.subarray(oldEnd), newEnd);
    this.offsets = new Float64Array(rows.length + 1);
    this.validTo = 0;
    const note = (from: number, to: number) => {
      for (let index = from; index < to; index++) this.indexes.set(rows[index]!.id, index - this.origin);
    };
    // The shorter of the parts that stay is counted anew.
    if (start < rows.length - newEnd) {
      this.origin += newEnd - oldEnd;
      note(0, start);
    } else if (newEnd !== oldEnd) note(newEnd, rows.length);
    note(start, newEnd);
    for (let index = start; index < newEnd; index++) {
      const row = rows[index]!;
      this.heights[index] = this.measured.get(row.id) ?? row.estimate(width);
    }
  }

  indexOf(id: string): number | undefined {
    const index = this.indexes.get(id);
    return index === undefined ? undefined : index + this.origin;
  }

  isMeasured(id: string): boolean {
    return this.measured.has(id);
  }

  /** False when that was known. */
  measure(id: string, height: number): boolean {
    this.measured.set(id, height);
    const index = this.indexOf(id);
    if (index === undefined || Math.abs(this.heights[index]! - height) < 0.01) return false;
    this.heights[index] = height;
    this.validTo = Math.min(this.validTo, index);
    return true;
  }

  offset(index: number): number {
    for (; this.validTo < index; this.validTo++)
      this.offsets[this.validTo + 1] = this.offsets[this.validTo]! + this.heights[this.validTo]!;
    return this.offsets[index]!;
  }

  heightOf(index: number): number {
    return this.heights[index]!;
  }

  get total(): number {
    return this.offset(this.rows.length);
  }

  /** The row at this offset; the nearest one beyond the ends. */
  at(offset: number): number {
    let low = 0;
    let high = this.rows.length - 1;
    this.offset(this.rows.length);
    while (low < high) {
      const middle = (low + high + 1) >> 1;
      if (this.offsets[middle]! <= offset) low = middle;
      else high = middle - 1;
    }
    return low;
  }

  between(from: number, to: number): RowRange {
    if (this.rows.length === 0) return { first: 0, end: 0 };
    return { first: this.at(from), end: this.at(to) + 1 };
  }
}
