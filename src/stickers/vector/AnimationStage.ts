import { prefersStillness } from "../../base/prefersStillness.ts";
import { type LifecycleState, lifecycleState, listenToLifecycle } from "../../platform/AppLifecycle.ts";
import type { FramePicture, FromWorker, PixelSize, ToWorker } from "./messages.ts";
import { SharedAnimation } from "./SharedAnimation.ts";
import type { StickerCanvas } from "./StickerCanvas.ts";

/** What painting may take of a frame; the other pictures wait for the next one. */
const paintMs = 4;
const watchMs = 1000;
/** Of the above. Counted one by one, since a machine that slept wakes up to a single one. */
const longestSilence = 4;

/**
 * Moves all animated stickers that can be seen. A worker draws them; the page asks it for the next pictures only
 * when it has delivered the last ones, so that a screen full of them moves less smoothly instead of slowing the
 * program down.
 */
class AnimationStage {
  private readonly animations = new Map<string, SharedAnimation>();
  private readonly byId = new Map<number, SharedAnimation>();
  private worker: Worker | undefined;
  /** The file that the worker was last heard to begin, unless it has gone on since. */
  private begun: string | undefined;
  private silence = 0;
  /** Only while the worker has something to do: a page that rests wakes nobody. */
  private watching: ReturnType<typeof setInterval> | undefined;
  /** Files that a worker didn't survive. */
  private readonly deadly = new Set<string>();
  private readonly stillness = prefersStillness();
  private nextId = 1;
  private frame = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;
  /** When the window lost the focus: time stands still for stickers from then on. */
  private restingSince: number | undefined;
  private isDrawing = false;
  private arrived: FramePicture[] = [];

  /** Undefined for one that can't be played, of which the canvas hears. */
  join(canvas: StickerCanvas, size: PixelSize): SharedAnimation | undefined {
    if (this.deadly.has(canvas.options.address)) {
      canvas.fail();
      return undefined;
    }
    const key = keyOf(canvas, size);
    const animation = this.animations.get(key) ?? this.open(canvas, size);
    this.animations.set(key, animation);
    animation.add(canvas);
    return animation;
  }

  leave(canvas: StickerCanvas, animation: SharedAnimation): void {
    animation.canvases.delete(canvas);
    if (animation.canvases.size > 0 || !this.byId.delete(animation.id)) return;
    this.animations.delete(keyOf(canvas, animation.size));
    this.send({ type: "close", id: animation.id });
  }

  private open(canvas: StickerCanvas, size: PixelSize): SharedAnimation {
    const { address, frameRate } = canvas.options;
    const animation = new SharedAnimation(this.nextId++, address, size, frameRate);
    this.byId.set(animation.id, animation);
    this.send({ type: "open", id: animation.id, address, size });
    return animation;
  }

  private send(message: ToWorker, transfer: Transferable[] = []): void {
    if (!this.worker) {
      this.worker = this.startWorker();
      this.stillness.addEventListener("change", () => this.schedule());
      this.followWindow(lifecycleState());
      listenToLifecycle((state) => this.followWindow(state));
    }
    this.watch();
    this.worker.postMessage(message, transfer);
  }

  private startWorker(name?: "searching"): Worker {
    const worker = new Worker(new URL("./drawStickers.worker.ts", import.meta.url), { type: "module", name });
    worker.onmessage = ({ data }: MessageEvent<FromWorker>) => this.receive(data);
    return worker;
  }

  private watch(): void {
    if (this.watching !== undefined) return;
    this.silence = 0;
    this.watching = setInterval(() => this.watchWorker(), watchMs);
  }

  private watchWorker(): void {
    this.silence += 1;
    if (!this.isDrawing && this.begun === undefined) {
      clearInterval(this.watching);
      this.watching = undefined;
    } else if (this.silence > longestSilence) this.replaceWorker(this.begun);
  }

  /**
   * Somebody sent a sticker that takes for ever, or more memory than there is: the others go on without it. While it
   * isn't known which one, the new worker finds out.
   */
  private replaceWorker(guilty: string | undefined): void {
    this.worker!.onmessage = null;
    this.worker!.terminate();
    this.worker = this.startWorker(guilty === undefined ? "searching" : undefined);
    this.begun = undefined;
    this.isDrawing = false;
    if (guilty !== undefined) this.deadly.add(guilty);
    for (const animation of [...this.byId.values()]) {
      const { id, address, size, canvases } = animation;
      if (address === guilty) {
        for (const canvas of [...canvases]) canvas.fail();
        continue;
      }
      animation.restart();
      this.send({ type: "open", id, address, size });
    }
  }

  private followWindow(state: LifecycleState): void {
    this.restingSince = state === "resumed" ? undefined : (this.restingSince ?? performance.now());
    this.schedule();
  }

  private receive(message: FromWorker): void {
    this.silence = 0;
    this.begun = message.type === "begun" ? message.address : undefined;
    switch (message.type) {
      case "begun":
        this.watch();
        return;
      case "done":
        return;
      case "broken":
        this.replaceWorker(message.address);
        return;
      case "opened":
        this.byId.get(message.id)?.start(message.frames, message.seconds);
        break;
      case "failed":
        for (const canvas of this.byId.get(message.id)?.canvases ?? []) canvas.fail();
        return;
      case "drawn":
        this.arrived = [...message.pictures];
        this.isDrawing = false;
    }
    this.schedule();
  }

  private schedule(): void {
    if (this.frame === 0) this.frame = requestAnimationFrame(() => this.tick());
  }

  private tick(): void {
    this.frame = 0;
    this.paintArrived();
    if (this.arrived.length > 0) this.schedule();
    else if (!this.isDrawing) this.orderPictures();
  }

  private paintArrived(): void {
    const end = performance.now() + paintMs;
    let painted = 0;
    for (const { id, pixels } of this.arrived) {
      if (performance.now() > end) break;
      this.byId.get(id)?.show(pixels);
      painted += 1;
    }
    this.arrived.splice(0, painted);
  }

  private orderPictures(): void {
    clearTimeout(this.timer);
    const now = this.restingSince ?? performance.now();
    const isStill = this.stillness.matches;
    const animations = [...this.byId.values()];
    const orders = animations.flatMap((animation) => animation.order(now, isStill) ?? []);
    if (orders.length > 0) {
      this.isDrawing = true;
      this.send(
        { type: "draw", orders },
        orders.flatMap(({ spare }) => spare ?? []),
      );
      return;
    }
    if (isStill || this.restingSince !== undefined) return;
    const wait = Math.min(...animations.map((animation) => animation.wait(now)));
    if (wait < Number.POSITIVE_INFINITY) this.timer = setTimeout(() => this.orderPictures(), Math.ceil(wait));
  }
}

let stage: AnimationStage | undefined;

/** The page has one, from its first sticker on. */
export function animationStage(): AnimationStage {
  stage ??= new AnimationStage();
  return stage;
}

function keyOf({ options: { address, frameRate } }: StickerCanvas, { width, height }: PixelSize): string {
  return `${width}x${height}@${frameRate} ${address}`;
}
