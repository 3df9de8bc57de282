/** What the page and the worker that draws animated stickers say to each other. */
export type ToWorker =
  | { readonly type: "open"; readonly id: number; readonly address: string; readonly size: PixelSize }
  | { readonly type: "draw"; readonly orders: readonly FrameOrder[] }
  | { readonly type: "close"; readonly id: number };

export type FromWorker =
  | { readonly type: "opened"; readonly id: number; readonly frames: number; readonly seconds: number }
  /** There is no such animation. */
  | { readonly type: "failed"; readonly id: number }
  /** The library is given this one to read or to draw, or is done with it. Some it never gets done with. */
  | { readonly type: "begun"; readonly address: string }
  | { readonly type: "done" }
  /** The library broke down over this one, and may be good for nothing any more. */
  | { readonly type: "broken"; readonly address: string }
  /** The answer to "draw". */
  | { readonly type: "drawn"; readonly pictures: readonly FramePicture[] };

export interface PixelSize {
  readonly width: number;
  readonly height: number;
}

export interface FrameOrder {
  readonly id: number;
  readonly frame: number;
  /** Memory of an old picture, to be used again. */
  readonly spare?: ArrayBuffer;
}

export interface FramePicture {
  readonly id: number;
  readonly pixels: ArrayBuffer;
}
