import type { TranscriptPlace } from "../../transcript/TranscriptPlace.ts";

/** What the screen's state knows of the list on screen, and orders of it. */
export interface TranscriptView {
  show(place: TranscriptPlace, options?: { duration?: number }): void;
  readonly place: TranscriptPlace;
  boxOf(row: string): { readonly top: number; readonly bottom: number } | undefined;
  readonly height: number;
  readonly offset: number;
  readonly distanceToEnd: number;
  readonly isUserScrolling: boolean;
  readonly isMovingUp: boolean;
}
