import { nextTask } from "./nextTask.ts";

/** Leaves the browser half a frame for drawing and input. */
const sliceMs = 8;

/** Works off values in order, in short slices, so that a flood of them never freezes the page. */
export class Slices<T> {
  private waiting: T[] = [];
  private position = 0;
  private isBusy = false;

  constructor(private readonly handle: (value: T) => void) {}

  get isEmpty(): boolean {
    return this.position === this.waiting.length;
  }

  add(values: readonly T[]): void {
    for (const value of values) this.waiting.push(value);
    if (!this.isBusy) this.run();
  }

  private run(): void {
    this.isBusy = true;
    const end = performance.now() + sliceMs;
    while (!this.isEmpty) {
      const value = this.waiting[this.position] as T;
      this.position += 1;
      this.handle(value);
      if (performance.now() >= end) break;
    }
    if (this.isEmpty) {
      this.waiting = [];
      this.position = 0;
      this.isBusy = false;
    } else nextTask(() => this.run());
  }
}
