import type { Disposable } from "../../base/Disposable.ts";

const maxDecoders = 3;

interface Lease {
  readonly onGranted: () => void;
}

/** Lets a few video stickers play at a time; the others wait for their turn, the oldest first. */
export class StickerDecoderBudget {
  private readonly active = new Set<Lease>();
  private readonly waiters = new Set<Lease>();

  get activeCount(): number {
    return this.active.size;
  }

  /** Calls `onGranted` now or later, unless the result is disposed before; disposing gives the place back. */
  request(onGranted: () => void): Disposable {
    const lease = { onGranted };
    this.waiters.add(lease);
    this.grant();
    return {
      dispose: () => {
        this.waiters.delete(lease);
        if (this.active.delete(lease)) this.grant();
      },
    };
  }

  private grant(): void {
    const [next] = this.waiters;
    if (!next || this.active.size >= maxDecoders) return;
    this.waiters.delete(next);
    this.active.add(next);
    next.onGranted();
  }
}
