import type { MessageTextEntity } from "./MessageTextEntity.ts";

export interface RichMessageTableCell {
  readonly text: string;
  readonly entities: readonly MessageTextEntity[];
  readonly isHeader: boolean;
}

/** What a formatted text can't hold: a table, or a formula when there are no rows. */
export interface RichMessageBlock {
  readonly rows: readonly (readonly RichMessageTableCell[])[];
  readonly mathExpression?: string;
  readonly caption: string;
  readonly captionEntities: readonly MessageTextEntity[];
}
