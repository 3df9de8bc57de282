const partSize = 64 * 1024;

/** Which parts of a file are here: TDLib loads it in any order, and what is missing between them is a hole. */
export class FileParts {
  readonly count: number;
  private readonly present = new Set<number>();

  constructor(private readonly size: number) {
    this.count = Math.ceil(size / partSize);
  }

  get isComplete(): boolean {
    return this.present.size === this.count;
  }

  get loaded(): number {
    let sum = 0;
    for (const part of this.present) sum += this.range(part).end - this.range(part).start;
    return sum;
  }

  add(part: number): void {
    this.present.add(part);
  }

  clear(): void {
    this.present.clear();
  }

  range(part: number): { start: number; end: number } {
    return { start: part * partSize, end: Math.min(this.size, (part + 1) * partSize) };
  }

  /** How many bytes are here in a row from this one on. */
  readable(offset: number): number {
    let part = Math.floor(offset / partSize);
    while (this.present.has(part)) part += 1;
    return Math.max(0, Math.min(this.size, part * partSize) - offset);
  }

  /** The parts to load for this piece of the file. */
  missing(start: number, end: number): number[] {
    const parts: number[] = [];
    for (let part = Math.floor(start / partSize); part < this.count && part * partSize < end; part++)
      if (!this.present.has(part)) parts.push(part);
    return parts;
  }
}
