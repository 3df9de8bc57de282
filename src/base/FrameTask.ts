import type { Disposable } from "./Disposable.ts";
import { nextTask } from "./nextTask.ts";

/** How long work waits at most while the browser draws nothing. */
const undrawnMs = 50;
/** In a hidden window nobody waits for it: a chat in which many write costs little then. */
const hiddenMs = 1000;
const frameMs = 16;

/**
 * Work that runs once a frame, however often it is asked for meanwhile: right after the frame, so that this one needn't wait
 * for it.
 */
export class FrameTask implements Disposable {
  private timer: ReturnType<typeof setTimeout> | undefined;
  private frame = 0;

  constructor(private readonly run: () => void) {}

  get isScheduled(): boolean {
    return this.timer !== undefined;
  }

  schedule(): void {
    if (this.isScheduled) return;
    const runs = () => {
      if (this.timer !== timer) return;
      this.dispose();
      this.run();
    };
    const timer = setTimeout(runs, longestWait());
    this.timer = timer;
    // The first one after the window was hidden comes at once.
    if (hasFrames()) this.frame = requestAnimationFrame(() => nextTask(runs));
  }

  /** Forgets what was asked for. */
  dispose(): void {
    if (!this.isScheduled) return;
    clearTimeout(this.timer);
    this.timer = undefined;
    if (this.frame) cancelAnimationFrame(this.frame);
    this.frame = 0;
  }
}

const hasFrames = () => typeof requestAnimationFrame === "function";

function longestWait(): number {
  if (!hasFrames()) return frameMs;
  return globalThis.document?.hidden ? hiddenMs : undrawnMs;
}
