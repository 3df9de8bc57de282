/** More of them in one stretch of time than any program needs. */
const mostTimers = 20_000;

interface Timer {
  readonly at: number;
  readonly run: () => void;
  /** It belongs to nobody who may be gone. */
  readonly isLasting?: boolean;
}

/** A clock that stands still until it is told to go on: an hour of the program takes milliseconds. */
export class VirtualTime {
  /** So far the machine's own clock is ahead of the true time. */
  lead = 0;
  private readonly timers = new Map<number, Timer>();
  private lastTimer = 0;
  /** What waits for the next task. */
  private tasks = 0;
  private readonly real = { setTimeout, clearTimeout, setInterval, clearInterval, Date };
  private readonly realNow = performance.now;
  private readonly realRandom = Math.random;

  /** From here on nobody in this process knows the real time, or draws a number that another run wouldn't. */
  constructor(
    public now: number,
    random: () => number,
  ) {
    const time = this;
    class VirtualDate extends this.real.Date {
      constructor(...given: [] | [number]) {
        super(...((given.length === 0 ? [VirtualDate.now()] : given) as [number]));
      }
      static override now = () => Math.floor(time.now + time.lead);
    }
    const start = (run: () => void, ms = 0) => {
      this.lastTimer += 1;
      this.timers.set(this.lastTimer, { at: this.now + Math.max(0, ms), run });
      return this.lastTimer;
    };
    const stop = (id: number) => void this.timers.delete(id);
    const repeat = (run: () => void, ms: number) => {
      const next = () => {
        this.timers.set(id, { at: this.now + ms, run: next });
        run();
      };
      const id = start(next, ms);
      return id;
    };
    Object.assign(globalThis, {
      setTimeout: start,
      clearTimeout: stop,
      setInterval: repeat,
      clearInterval: stop,
      Date: VirtualDate,
    });
    performance.now = () => this.now;
    Math.random = random;
  }

  /** Lets everything that waits for no time come to its end. */
  async settle(): Promise<void> {
    do await new Promise<void>((resolve) => setImmediate(resolve));
    while (this.tasks > 0);
  }

  /** Runs something in the next task, when everybody who could go on has. */
  nextTask(run: () => void): void {
    this.tasks += 1;
    setImmediate(() => {
      this.tasks -= 1;
      run();
    });
  }

  async pass(milliseconds: number): Promise<void> {
    const end = this.now + milliseconds;
    await this.settle();
    let ended = 0;
    for (let next = this.nextTimer(end); next; next = this.nextTimer(end)) {
      const [id, { at, run }] = next;
      ended += 1;
      if (ended > mostTimers) throw new Error(`The program runs in circles: ${run}`);
      this.timers.delete(id);
      this.now = Math.max(this.now, at);
      run();
      await this.settle();
    }
    this.now = end;
  }

  private nextTimer(end: number): [number, Timer] | undefined {
    let next: [number, Timer] | undefined;
    for (const timer of this.timers)
      if (timer[1].at <= end && (!next || timer[1].at < next[1].at)) next = timer;
    return next;
  }

  /** A wait that goes on whoever is gone meanwhile. */
  outlast(milliseconds: number): Promise<void> {
    return new Promise((run) => {
      this.lastTimer += 1;
      this.timers.set(this.lastTimer, { at: this.now + milliseconds, run, isLasting: true });
    });
  }

  /** Whoever waited is gone. */
  forget(): void {
    for (const [id, { isLasting }] of this.timers) if (!isLasting) this.timers.delete(id);
  }

  end(): void {
    Object.assign(globalThis, this.real);
    performance.now = this.realNow;
    Math.random = this.realRandom;
  }
}
