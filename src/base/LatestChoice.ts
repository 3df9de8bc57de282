/**
 * Tells somebody slow what the user chose, one choice after the other. Of several quick ones the last holds: those
 * between it and the first are never told.
 */
export class LatestChoice<T> {
  private chosen: T | undefined;

  constructor(
    private readonly tell: (value: T) => Promise<unknown>,
    /** The choice to show from now on; undefined once it was told or refused, and what is told by others holds. */
    private readonly onChange: (value: T | undefined) => void,
  ) {}

  get value(): T | undefined {
    return this.chosen;
  }

  /** Fails when the last choice is refused. Only who made the first of several hears of it. */
  async choose(value: T): Promise<void> {
    const isTelling = this.chosen !== undefined;
    this.show(value);
    if (isTelling) return;
    try {
      await this.tellAll(value);
    } finally {
      this.show(undefined);
    }
  }

  private async tellAll(first: T): Promise<void> {
    let told: T | undefined;
    for (let next: T | undefined = first; next !== undefined && next !== told; next = this.chosen) {
      told = next;
      try {
        await this.tell(next);
      } catch (error) {
        if (this.chosen === next) throw error;
      }
    }
  }

  private show(value: T | undefined): void {
    this.chosen = value;
    this.onChange(value);
  }
}
