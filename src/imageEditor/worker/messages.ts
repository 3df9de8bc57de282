import type { Rect, Size } from "../../base/logicalPixels.ts";
import type { LabelPicture } from "../drawing/LabelPicture.ts";
import type { Stroke } from "../drawing/Stroke.ts";

/** What the worker is asked for, and what it gives. */
export interface WorkerTasks {
  /** The picture's size, and a copy of it that is no longer than the screen. */
  open(file: Blob, longestSide: number): Promise<OpenedPicture>;
  /** The edited picture as a file. */
  save(edits: Edits): Promise<Blob>;
}

interface OpenedPicture extends Size {
  readonly preview: ImageBitmap;
}

export interface Edits {
  /** In pixels of the turned picture. */
  readonly crop: Rect;
  readonly turns: number;
  readonly strokes: readonly Stroke[];
  readonly labels: readonly LabelPicture[];
  /** A larger picture is scaled down. */
  readonly longestSide?: number;
}

export type ToWorker = {
  [K in keyof WorkerTasks]: { readonly task: K; readonly input: Parameters<WorkerTasks[K]> };
}[keyof WorkerTasks];

export type FromWorker = { readonly result: unknown } | { readonly error: string };
