/** Timers that end together. */
export class Scheduler {
  private readonly timers = new Set<ReturnType<typeof setTimeout>>();
  private closed = false;

  after(milliseconds: number, run: () => void): () => void {
    // Once closed, nothing is started, and the caller still gets a function to cancel with.
    if (this.closed) return () => {};
    const timer = setTimeout(() => {
      // Forgotten before `run`, so that the set holds just pending timers even if `run` throws.
      this.timers.delete(timer);
      run();
    }, milliseconds);
    this.timers.add(timer);
    return () => {
      clearTimeout(timer);
      this.timers.delete(timer);
    };
  }

  /** Never resolves once the scheduler is closed. */
  wait(milliseconds: number): Promise<void> {
    return new Promise((resolve) => this.after(milliseconds, resolve));
  }

  close(): void {
    this.closed = true;
    for (const timer of this.timers) clearTimeout(timer);
    this.timers.clear();
  }
}
