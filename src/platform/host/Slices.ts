import { nextTask } from "../../base/nextTask.ts";

/** Leaves the browser half a frame for drawing and input. */
const sliceMs = 8;

/**
 * Works off values in order, in short slices, so that a flood of them never freezes the page. Whoever waited for an answer
 * goes on before anything newer is told: otherwise they would put the answer over what has changed since.
 */
export class Slices<T> {
  private waiting: T[] = [];
  private position = 0;
  private isBusy = false;
  /** Somebody has an answer and couldn't go on yet. */
  private hasAnswered = false;

  constructor(
    private readonly handle: (value: T) => void,
    private readonly isAnswer: (value: T) => boolean,
    /** Runs something once everybody who could go on has. */
    private readonly schedule = nextTask,
  ) {}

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
      const isAnswer = this.isAnswer(value);
      if (this.hasAnswered && !isAnswer) break;
      this.hasAnswered = isAnswer;
      this.position += 1;
      this.handle(value);
      if (performance.now() >= end) break;
    }
    if (this.isEmpty) {
      this.waiting = [];
      this.position = 0;
      this.isBusy = false;
    } else
      this.schedule(() => {
        this.hasAnswered = false;
        this.run();
      });
  }
}
