import type { FrameOrder, PixelSize } from "./messages.ts";
import type { StickerCanvas } from "./StickerCanvas.ts";

/** One moving sticker in one size, drawn once for all the views that show it. */
export class SharedAnimation {
  readonly canvases = new Set<StickerCanvas>();
  private frames = 0;
  private seconds = 0;
  private startedAt: number | undefined;
  private orderedFrame = -1;
  private picture: ImageData | undefined;
  private spare: ArrayBuffer | undefined;

  constructor(
    readonly id: number,
    readonly address: string,
    readonly size: PixelSize,
    /** The most pictures a second; 0 for the first one alone. */
    private readonly frameRate: number,
  ) {}

  start(frames: number, seconds: number): void {
    this.frames = frames;
    this.seconds = seconds;
  }

  /** Another worker has to open it first. */
  restart(): void {
    this.frames = 0;
    this.orderedFrame = -1;
  }

  get isMoving(): boolean {
    return this.rate > 0 && this.frames > 1;
  }

  /** Milliseconds until another picture is due. */
  wait(now: number): number {
    if (!this.isMoving) return Number.POSITIVE_INFINITY;
    return ((this.shownBy(now) + 1) / this.rate) * 1000 - (now - this.startedAt!);
  }

  /** What the worker is to draw for this moment; undefined when that is shown already. */
  order(now: number, isStill: boolean): FrameOrder | undefined {
    if (this.frames === 0) return undefined;
    const frame = isStill || !this.isMoving ? 0 : this.frameAt(now);
    if (frame === this.orderedFrame) return undefined;
    this.orderedFrame = frame;
    const { spare } = this;
    this.spare = undefined;
    return { id: this.id, frame, spare };
  }

  show(pixels: ArrayBuffer): void {
    this.spare = this.picture?.data.buffer;
    this.picture = new ImageData(new Uint8ClampedArray(pixels), this.size.width, this.size.height);
    for (const canvas of this.canvases) canvas.paint(this.picture);
  }

  add(canvas: StickerCanvas): void {
    this.canvases.add(canvas);
    if (this.picture) canvas.paint(this.picture);
  }

  private frameAt(now: number): number {
    return Math.floor((this.shownBy(now) * this.ownRate) / this.rate) % Math.floor(this.frames);
  }

  /** How many pictures have had their time. */
  private shownBy(now: number): number {
    this.startedAt ??= now;
    return Math.floor(((now - this.startedAt) / 1000) * this.rate);
  }

  private get rate(): number {
    return Math.min(this.ownRate, this.frameRate);
  }

  private get ownRate(): number {
    return this.seconds > 0 ? this.frames / this.seconds : 0;
  }
}
