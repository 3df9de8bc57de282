import type { Disposable } from "./Disposable.ts";
import { reportError } from "./reportError.ts";

/** Who wants to hear of something, in the order in which they came. */
export class Listeners<T> {
  private readonly current = new Set<(value: T) => void>();

  get isEmpty(): boolean {
    return this.current.size === 0;
  }

  add(listener: (value: T) => void): Disposable {
    // The same function may listen twice, and leave once.
    const own = (value: T) => listener(value);
    this.current.add(own);
    return { dispose: () => void this.current.delete(own) };
  }

  /** One that fails doesn't keep the others from hearing. */
  tell(value: T): void {
    // Those that come meanwhile hear only the next one.
    for (const listener of [...this.current]) {
      // One that was removed meanwhile gets nothing more.
      if (!this.current.has(listener)) continue;
      try {
        listener(value);
      } catch (error) {
        reportError(error);
      }
    }
  }

  clear(): void {
    this.current.clear();
  }
}
