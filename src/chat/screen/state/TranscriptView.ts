import type { RowInView, ScrollAnchor } from "../../transcript/ScrollAnchor.ts";

/** What the screen's state knows of the list on screen, and orders of it. */
export interface TranscriptView {
  show(anchor: ScrollAnchor, options?: { duration?: number }): void;
  focusList(): void;
  readonly anchor: ScrollAnchor;
  /** It isn't yet where it was ordered to be. */
  readonly isMoving: boolean;
  boxOf(row: string): { readonly top: number; readonly bottom: number } | undefined;
  readonly height: number;
  /** What floats over the upper edge covers so much of the view. */
  readonly headroom: number;
  /** From above. */
  readonly rowsInView: readonly RowInView[];
  /** No other page covers it. */
  readonly isOnScreen: boolean;
  readonly offset: number;
  readonly distanceToEnd: number;
  readonly isUserScrolling: boolean;
  /** Also by keys that lead from row to row. */
  readonly isMovedByHand: boolean;
  readonly isAiming: boolean;
  readonly isMovingUp: boolean;
}
