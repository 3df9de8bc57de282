import { type Disposable, DisposableStore } from "../../base/Disposable.ts";
import { whenWiped } from "../../base/whenWiped.ts";
import { watchOnScreen } from "../../components/watchOnScreen.ts";
import { animationStage } from "./AnimationStage.ts";
import type { PixelSize } from "./messages.ts";
import type { SharedAnimation } from "./SharedAnimation.ts";
import { watchPixelSize } from "./watchPixelSize.ts";

interface StickerCanvasOptions {
  readonly address: string;
  readonly frameRate: number;
  /** Its shape is filled with the colour of the text around it. */
  readonly isTinted?: boolean;
  /** The first picture is there. */
  readonly onReady: () => void;
  readonly onFailed: () => void;
}

/** Plays an animated sticker on a canvas while that can be seen, as sharp as the screen shows it. */
export class StickerCanvas implements Disposable {
  private readonly watches = new DisposableStore();
  private animation: SharedAnimation | undefined;
  private isOnScreen = false;
  private size: PixelSize | undefined;
  private isReady = false;

  constructor(
    private readonly canvas: HTMLCanvasElement,
    readonly options: StickerCanvasOptions,
  ) {
    this.watches.add(
      watchOnScreen(canvas, (isOnScreen) => {
        this.isOnScreen = isOnScreen;
        this.update();
      }),
    );
    this.watches.add(
      watchPixelSize(canvas, (size) => {
        this.size = size;
        this.leave();
        this.update();
      }),
    );
    // One that stands still gets no other picture.
    this.watches.add(whenWiped(canvas, () => this.animation?.add(this)));
  }

  paint(picture: ImageData): void {
    const { canvas } = this;
    if (canvas.width !== picture.width) canvas.width = picture.width;
    if (canvas.height !== picture.height) canvas.height = picture.height;
    const context = canvas.getContext("2d")!;
    context.putImageData(picture, 0, 0);
    if (this.options.isTinted) {
      context.globalCompositeOperation = "source-in";
      context.fillStyle = getComputedStyle(canvas).color;
      context.fillRect(0, 0, picture.width, picture.height);
    }
    if (this.isReady) return;
    this.isReady = true;
    this.options.onReady();
  }

  /** It can't be played, now or ever. */
  fail(): void {
    this.dispose();
    this.options.onFailed();
  }

  dispose(): void {
    this.watches.dispose();
    this.leave();
  }

  private update(): void {
    if (!this.isOnScreen || !this.size) this.leave();
    else this.animation ??= animationStage().join(this, this.size);
  }

  private leave(): void {
    if (this.animation) animationStage().leave(this, this.animation);
    this.animation = undefined;
  }
}
