import type { Disposable } from "./Disposable.ts";
import { reportError } from "./reportError.ts";

/** What others get of a broadcast: they can listen, not send. */
export interface BroadcastView<T> {
  /** The listener gets every value sent from now on, until the result is disposed. */
  listen(listener: (value: T) => void): Disposable;
}

/**
 * A synchronous broadcast: `add` calls every listener, in the order in which they subscribed,
 * before it returns. Adding while a delivery is under way is an error, since it would change
 * the order in which listeners see the values.
 */
export class Broadcast<T> implements BroadcastView<T> {
  private listeners: ReadonlySet<(value: T) => void> = new Set();
  private delivering = false;

  get hasListeners(): boolean {
    return this.listeners.size > 0;
  }

  listen(listener: (value: T) => void): Disposable {
    const own = (value: T) => listener(value);
    this.listeners = new Set(this.listeners).add(own);
    return {
      dispose: () => {
        const rest = new Set(this.listeners);
        rest.delete(own);
        this.listeners = rest;
      },
    };
  }

  add(value: T): void {
    if (this.delivering) throw new Error("Cannot add to a broadcast while it delivers");
    this.delivering = true;
    try {
      // Changes make a new set, so this delivery goes over the listeners it began with.
      for (const listener of this.listeners) {
        // One that was removed meanwhile gets nothing more.
        if (!this.listeners.has(listener)) continue;
        try {
          listener(value);
        } catch (error) {
          reportError(error);
        }
      }
    } finally {
      this.delivering = false;
    }
  }
}
