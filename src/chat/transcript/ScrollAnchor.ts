/** Where the reader is: at a row, whose upper edge lies `top` pixels below that of the view, or at the end. */
export type ScrollAnchor = RowAnchor | "end";

export interface RowAnchor {
  readonly row: string;
  readonly top: number;
}

/** A row of which something is in view. */
export interface RowInView extends RowAnchor {
  /** Or nearly so. */
  readonly isEndInView: boolean;
}
