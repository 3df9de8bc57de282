import { closeSync, openSync } from "node:fs";
import { setTimeout as delay } from "node:timers/promises";
import koffi from "koffi";

const exclusiveWithoutWaiting = 2 | 4;
const flock = koffi.load(null).func("int flock(int, int)");

/** A lock on a file, which the system releases however its process ends. */
export class FileLock {
  private constructor(private readonly descriptor: number) {}

  /** Null when another process holds it. */
  static tryTake(path: string): FileLock | null {
    const descriptor = openSync(path, "a", 0o600);
    if (flock(descriptor, exclusiveWithoutWaiting) === 0) return new FileLock(descriptor);
    closeSync(descriptor);
    return null;
  }

  /** Waits until the lock is free; null after the limit. */
  static async take(path: string, limitMs: number): Promise<FileLock | null> {
    const end = performance.now() + limitMs;
    for (;;) {
      const lock = FileLock.tryTake(path);
      if (lock || performance.now() > end) return lock;
      await delay(20);
    }
  }

  release(): void {
    closeSync(this.descriptor);
  }
}
