/** A part of a table's words. Its places count from where the table begins in the text. */
export interface RichMessageTableCell {
  readonly start: number;
  readonly end: number;
  readonly isHeader: boolean;
}
