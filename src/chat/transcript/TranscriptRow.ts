/** One row of a transcript. Give the same object for as long as the row needn't be drawn again. */
export interface TranscriptRow<T> {
  /** Stays the same for as long as the row does, wherever it stands. */
  readonly id: string;
  readonly record: T;
  /** About how high the row is in a transcript of this width, until it was drawn. */
  readonly estimate: (width: number) => number;
}
