import type { Disposable } from "./Disposable.ts";
import { reportError } from "./reportError.ts";

/** What a view or another model needs to follow a model. */
export interface Listenable {
  addListener(listener: () => void): Disposable;
}

/** Base of every observable model: it tells that something changed, listeners read what. */
export class ChangeNotifier implements Listenable, Disposable {
  private listeners: ReadonlySet<() => void> = new Set();
  private disposed = false;

  get isDisposed(): boolean {
    return this.disposed;
  }

  addListener(listener: () => void): Disposable {
    const own = () => listener();
    this.listeners = new Set(this.listeners).add(own);
    return {
      dispose: () => {
        const rest = new Set(this.listeners);
        rest.delete(own);
        this.listeners = rest;
      },
    };
  }

  notifyListeners(): void {
    if (this.disposed) return;
    for (const listener of this.listeners) {
      if (!this.listeners.has(listener)) continue;
      try {
        listener();
      } catch (error) {
        reportError(error);
      }
    }
  }

  dispose(): void {
    this.disposed = true;
    this.listeners = new Set();
  }
}
