import type { Disposable } from "../../base/Disposable.ts";
import type { FromWorker, ToWorker, WorkerTasks } from "./messages.ts";

/** Works on the picture in full beside the page, which a large photo would stop for seconds. */
export class PictureWorker implements WorkerTasks, Disposable {
  private readonly worker = new Worker(new URL("./picture.worker.ts", import.meta.url), { type: "module" });
  /** It takes one task at a time. */
  private last: Promise<unknown> = Promise.resolve();

  open: WorkerTasks["open"] = (...input) => this.ask({ task: "open", input });

  save: WorkerTasks["save"] = (...input) =>
    this.ask(
      { task: "save", input },
      input[0].labels.map(({ bitmap }) => bitmap),
    );

  /** What it was working on never comes. */
  dispose(): void {
    this.worker.terminate();
  }

  private ask<T>(message: ToWorker, transfer: Transferable[] = []): Promise<T> {
    const answer = this.last.then(() => this.work<T>(message, transfer));
    this.last = answer.catch(() => {});
    return answer;
  }

  private work<T>(message: ToWorker, transfer: Transferable[]): Promise<T> {
    return new Promise((resolve, reject) => {
      this.worker.onmessage = ({ data }: MessageEvent<FromWorker>) =>
        "error" in data ? reject(new Error(data.error)) : resolve(data.result as T);
      this.worker.onerror = () => reject(new Error("The picture's worker failed"));
      this.worker.postMessage(message, transfer);
    });
  }
}
