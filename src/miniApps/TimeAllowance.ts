/** Of the program's time a mini app may have this part, and some more for a moment. */
const share = 0.1;
const reserveMs = 300;
/** What a message costs besides being read. */
const messageMs = 0.1;

/**
 * How long a mini app may keep the program busy with its messages. Animations that tell of each of their pictures need
 * far less.
 */
export class TimeAllowance {
  private usedMs = 0;
  private last = performance.now();

  get isUsedUp(): boolean {
    return this.usedMs > reserveMs;
  }

  /** Reads a message. That includes unpacking it, and a single one can hold millions of things. */
  spend<T>(read: () => T): T {
    const began = performance.now();
    const message = read();
    const now = performance.now();
    this.usedMs = Math.max(0, this.usedMs - (now - this.last) * share) + messageMs + now - began;
    this.last = now;
    return message;
  }
}
