import type { TranscriptPlace } from "../../transcript/TranscriptPlace.ts";

/** What the screen's state knows of the list on screen, and orders of it. */
export interface TranscriptView {
  show(place: TranscriptPlace, options?: { duration?: number }): void;
  readonly place: TranscriptPlace;
  boxOf(row: string): { readonly top: number; readonly bottom: number } | undefined;
  readonly height: number;
  /** No other page covers it. */
  readonly isOnScreen: boolean;
  readonly offset: number;
  readonly distanceToEnd: number;
  readonly isUserScrolling: boolean;
  readonly isMovingUp: boolean;
}
