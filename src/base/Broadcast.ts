import type { Disposable } from "./Disposable.ts";
import { Listeners } from "./Listeners.ts";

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
  private readonly listeners = new Listeners<T>();
  private delivering = false;

  get hasListeners(): boolean {
    return !this.listeners.isEmpty;
  }

  listen(listener: (value: T) => void): Disposable {
    return this.listeners.add(listener);
  }

  add(value: T): void {
    if (this.delivering) throw new Error("Cannot add to a broadcast while it delivers");
    this.delivering = true;
    try {
      this.listeners.tell(value);
    } finally {
      this.delivering = false;
    }
  }
}
