import type { Size } from "../../base/logicalPixels.ts";

/** A canvas over the picture, which costs nothing before something is drawn on it. */
export class CanvasLayer {
  readonly canvas = document.createElement("canvas");
  private opened: CanvasRenderingContext2D | null = null;

  constructor(
    private readonly size: Size,
    /** So much of the canvas takes one pixel of the file's picture. */
    protected readonly scale: number,
  ) {}

  protected get context(): CanvasRenderingContext2D {
    if (!this.opened) {
      this.canvas.width = this.size.width;
      this.canvas.height = this.size.height;
      this.opened = this.canvas.getContext("2d")!;
      this.opened.scale(this.scale, this.scale);
    }
    return this.opened;
  }
}
