import type * as td from "../../protocol/generated/td.ts";

/** Messages that are made when somebody reads them, so that a long past costs nothing. */
export interface LazyMessages {
  readonly count: number;
  idAt(index: number): number;
  /** The number of messages whose id is below `id`. */
  countBelow(id: number): number;
  at(index: number): td.message;
}

/** All messages of a chat, the oldest first: a lazy past, then those that were written out or came later. */
export class MessageStore {
  private readonly recent: number[] = [];
  private readonly kept = new Map<number, td.message>();
  private readonly deleted = new Set<number>();
  /** null: not looked up since the last change. */
  private last: td.message | undefined | null = null;

  /** The highest id that ever was; ids aren't used again. */
  topId: number;

  constructor(private past?: LazyMessages) {
    this.topId = past && past.count > 0 ? past.idAt(past.count - 1) : 0;
  }

  get count(): number {
    return (this.past?.count ?? 0) + this.recent.length - this.deleted.size;
  }

  get newest(): td.message | undefined {
    if (this.last === null) {
      const [id] = this.idsBelow(Number.MAX_SAFE_INTEGER);
      this.last = id === undefined ? undefined : this.get(id);
    }
    return this.last;
  }

  /** Those that don't belong to the lazy past, the oldest first. */
  get written(): readonly td.message[] {
    return this.recent.flatMap((id) => this.kept.get(id) ?? []);
  }

  get(id: number): td.message | undefined {
    if (this.deleted.has(id)) return undefined;
    const kept = this.kept.get(id);
    if (kept || !this.past) return kept;
    const index = this.past.countBelow(id);
    return index < this.past.count && this.past.idAt(index) === id ? this.past.at(index) : undefined;
  }

  put(message: td.message): void {
    this.last = null;
    this.topId = Math.max(this.topId, message.id);
    if (!this.get(message.id)) {
      const at = this.recentIndex(message.id);
      this.recent.splice(at, 0, message.id);
    }
    this.kept.set(message.id, message);
  }

  remove(id: number): td.message | undefined {
    const message = this.get(id);
    if (!message) return undefined;
    this.last = null;
    const at = this.recentIndex(id);
    if (this.recent[at] === id) this.recent.splice(at, 1);
    else this.deleted.add(id);
    this.kept.delete(id);
    return message;
  }

  clear(): void {
    this.past = undefined;
    this.recent.length = 0;
    this.kept.clear();
    this.deleted.clear();
    this.last = null;
  }

  /** The last message that was written no later than `date`. */
  notAfter(date: number): td.message | undefined {
    for (let i = this.recent.length - 1; i >= 0; i--) {
      const message = this.kept.get(this.recent[i] as number);
      if (message && message.date <= date) return message;
    }
    let low = 0;
    let high = this.past?.count ?? 0;
    while (low < high) {
      const middle = (low + high) >> 1;
      if ((this.past?.at(middle).date ?? 0) <= date) low = middle + 1;
      else high = middle;
    }
    const [id] = low > 0 && this.past ? this.idsBelow(this.past.idAt(low - 1) + 1) : [];
    return id === undefined ? undefined : this.get(id);
  }

  /** Messages with an id below `id`, the newest first. */
  *backwards(id: number): Generator<td.message> {
    for (const found of this.idsBelow(id)) yield this.get(found) as td.message;
  }

  /** Messages with an id above `id`, the oldest first. */
  *forwards(id: number): Generator<td.message> {
    for (const found of this.idsAbove(id)) yield this.get(found) as td.message;
  }

  /** How many messages are newer than `id`. */
  countAbove(id: number): number {
    const past = this.past ? this.past.count - this.past.countBelow(id + 1) : 0;
    let deleted = 0;
    for (const gone of this.deleted) if (gone > id) deleted += 1;
    return past + this.recent.length - this.recentIndex(id + 1) - deleted;
  }

  *idsBelow(id: number): Generator<number> {
    for (let i = this.recentIndex(id) - 1; i >= 0; i--) yield this.recent[i] as number;
    if (!this.past) return;
    for (let i = this.past.countBelow(id) - 1; i >= 0; i--) {
      const found = this.past.idAt(i);
      if (!this.deleted.has(found)) yield found;
    }
  }

  *idsAbove(id: number): Generator<number> {
    if (this.past) {
      for (let i = this.past.countBelow(id + 1); i < this.past.count; i++) {
        const found = this.past.idAt(i);
        if (!this.deleted.has(found)) yield found;
      }
    }
    for (let i = this.recentIndex(id + 1); i < this.recent.length; i++) yield this.recent[i] as number;
  }

  /** The place of the first recent id that isn't below `id`. */
  private recentIndex(id: number): number {
    let low = 0;
    let high = this.recent.length;
    while (low < high) {
      const middle = (low + high) >> 1;
      if ((this.recent[middle] as number) < id) low = middle + 1;
      else high = middle;
    }
    return low;
  }
}
