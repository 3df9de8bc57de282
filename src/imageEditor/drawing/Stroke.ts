/** A line through points, all in pixels of the picture as it was opened. */
export interface Stroke {
  readonly color: string;
  readonly width: number;
  /** x and y in turn: thousands of objects would take the page long to hand over. */
  readonly points: number[];
}
