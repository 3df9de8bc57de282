import type { PreferenceChanges, PreferenceValue } from "../../protocol/HostServices.ts";
import type { VirtualTime } from "./VirtualTime.ts";

type Values = Map<string, PreferenceValue>;

function apply(changes: PreferenceChanges, values: Values): void {
  for (const [key, value] of Object.entries(changes))
    if (value === null) values.delete(key);
    else values.set(key, value);
}

/** The program's host, as far as it keeps preferences: at once in its memory, and on the disk when that is done. */
export class Host {
  private readonly memory: Values;
  private running = Promise.resolve();
  private next: Promise<void> | undefined;
  private hasStopped = false;

  constructor(
    private readonly disk: Values,
    private readonly time: VirtualTime,
    private readonly writeMs: number,
  ) {
    this.memory = new Map(disk);
  }

  get preferences(): Record<string, PreferenceValue> {
    return Object.fromEntries(this.memory);
  }

  async write(changes: PreferenceChanges): Promise<void> {
    apply(changes, this.memory);
    if (this.writeMs === 0) {
      apply(changes, this.disk);
      return;
    }
    this.next ??= this.saveAfter(this.running);
    await this.next;
  }

  /** The machine stops: what isn't on the disk yet never will be. */
  stop(): void {
    this.hasStopped = true;
  }

  /** Writes that wait together go together. */
  private async saveAfter(earlier: Promise<void>): Promise<void> {
    await earlier;
    const saved = new Map(this.memory);
    this.running = this.next!;
    this.next = undefined;
    await this.time.outlast(this.writeMs);
    if (this.hasStopped) return;
    this.disk.clear();
    for (const [key, value] of saved) this.disk.set(key, value);
  }
}
