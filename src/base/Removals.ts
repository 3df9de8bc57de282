import { Broadcast } from "./Broadcast.ts";
import { ChangeNotifier } from "./ChangeNotifier.ts";

/** Takes things out of a list that Telegram keeps, whatever pages show it by then. */
export class Removals extends ChangeNotifier {
  /** The ids of those that Telegram is asked to take out. */
  underWay: ReadonlySet<number> = new Set();
  readonly done = new Broadcast<number>();
  private settled: Promise<unknown> = Promise.resolve();

  /** Resolves when Telegram has answered everything. */
  async whenSettled(): Promise<void> {
    while (this.underWay.size > 0) await this.settled;
  }

  /** Fails when Telegram refuses. */
  async remove(id: number, request: Promise<unknown>): Promise<void> {
    this.settled = Promise.allSettled([this.settled, request]);
    this.setUnderWay([...this.underWay, id]);
    try {
      await request;
      this.done.add(id);
    } finally {
      this.setUnderWay([...this.underWay].filter((other) => other !== id));
    }
  }

  private setUnderWay(ids: readonly number[]): void {
    this.underWay = new Set(ids);
    this.notifyListeners();
  }
}
