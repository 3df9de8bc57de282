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
    if (this.writeMs > 0) await this.time.outlast(this.writeMs);
    apply(changes, this.disk);
  }
}
