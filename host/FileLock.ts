import { closeSync, openSync } from "node:fs";
import { setTimeout as delay } from "node:timers/promises";
import koffi from "koffi";

const exclusiveWithoutWaiting = 2 | 4;
const flock = koffi.load(null).func("int flock(int, int)");

/** Locks on files, each held until its process ends, in whatever way. */
export const FileLock = {
  /** False when another process holds it. */
  tryTake(path: string): boolean {
    const descriptor = openSync(path, "a", 0o600);
    const isTaken = flock(descriptor, exclusiveWithoutWaiting) === 0;
    if (!isTaken) closeSync(descriptor);
    return isTaken;
  },

  /** Waits until the lock is free; false after the limit. */
  async take(path: string, limitMs: number): Promise<boolean> {
    const end = performance.now() + limitMs;
    while (!FileLock.tryTake(path)) {
      if (performance.now() > end) return false;
      await delay(20);
    }
    return true;
  },
};
