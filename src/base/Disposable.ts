export interface Disposable {
  dispose(): void;
}

/** Collects what an owner must release; releasing runs in reverse order and only once. */
export class DisposableStore implements Disposable {
  private readonly items = new Set<Disposable>();
  private disposed = false;

  get isDisposed(): boolean {
    return this.disposed;
  }

  /** Keeps the item until `dispose`; an item that arrives later is released at once. */
  add<T extends Disposable>(item: T): T {
    if (this.disposed) item.dispose();
    else this.items.add(item);
    return item;
  }

  /** The item has ended by itself. */
  forget(item: Disposable): void {
    this.items.delete(item);
  }

  addCallback(release: () => void): void {
    this.add({ dispose: release });
  }

  dispose(): void {
    this.disposed = true;
    const items = [...this.items];
    this.items.clear();
    for (const item of items.reverse()) item.dispose();
  }
}
