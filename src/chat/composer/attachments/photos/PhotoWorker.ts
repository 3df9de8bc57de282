import type { PhotoAnswer, PhotoOrder, PhotoResult } from "./PhotoOrder.ts";

interface Waiting {
  readonly order: PhotoOrder;
  readonly resolve: (result: PhotoResult) => void;
  readonly reject: (error: unknown) => void;
}

/** There is a file, and no picture can be made of it. */
export class UnreadablePicture extends Error {}

/** Formats that the browser doesn't know leave much memory behind. */
const idleMs = 10_000;

/** Draws pictures anew beside the page, which goes on. One at a time: a large one takes much memory. */
export class PhotoWorker {
  static readonly shared = new PhotoWorker();

  private readonly waiting: Waiting[] = [];
  private current: Waiting | undefined;
  private worker: Worker | undefined;
  private idle: ReturnType<typeof setTimeout> | undefined;

  /** Fails for what is no picture. */
  draw(order: PhotoOrder, signal?: AbortSignal): Promise<PhotoResult> {
    return new Promise((resolve, reject) => {
      if (signal?.aborted) return reject(signal.reason);
      const one: Waiting = { order, resolve, reject };
      this.waiting.push(one);
      signal?.addEventListener("abort", () => {
        const index = this.waiting.indexOf(one);
        if (index >= 0) this.waiting.splice(index, 1);
        reject(signal.reason);
      });
      this.work();
    });
  }

  private work(): void {
    if (this.current) return;
    clearTimeout(this.idle);
    this.current = this.waiting.shift();
    if (this.current) {
      this.worker ??= this.start();
      this.worker.postMessage(this.current.order);
    } else this.idle = setTimeout(() => this.end(), idleMs);
  }

  private start(): Worker {
    const worker = new Worker(new URL("./photos.worker.ts", import.meta.url), { type: "module" });
    worker.onmessage = ({ data }: MessageEvent<PhotoAnswer>) => this.finish(data);
    worker.onerror = ({ message }) => {
      this.end();
      this.finish({ error: message, isHere: true });
    };
    return worker;
  }

  private end(): void {
    this.worker?.terminate();
    this.worker = undefined;
  }

  private finish(answer: PhotoAnswer): void {
    const done = this.current;
    this.current = undefined;
    if ("error" in answer) done?.reject(new (answer.isHere ? UnreadablePicture : Error)(answer.error));
    else done?.resolve(answer);
    this.work();
  }
}
