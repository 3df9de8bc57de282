import type { Disposable } from "./Disposable.ts";
import { Listeners } from "./Listeners.ts";

/** What a view or another model needs to follow a model. */
export interface Listenable {
  addListener(listener: () => void): Disposable;
}

/** Base of every observable model: it tells that something changed, listeners read what. */
export class ChangeNotifier implements Listenable, Disposable {
  private readonly listeners = new Listeners<void>();
  private disposed = false;

  get isDisposed(): boolean {
    return this.disposed;
  }

  addListener(listener: () => void): Disposable {
    return this.listeners.add(listener);
  }

  notifyListeners(): void {
    if (!this.disposed) this.listeners.tell();
  }

  dispose(): void {
    this.disposed = true;
    this.listeners.clear();
  }
}
