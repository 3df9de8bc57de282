interface Step {
  /** Everything is read up to this message. */
  readonly to: number;
  /** How many unread messages that were. */
  readonly count: number;
}

/** What the user read of a topic before Telegram's count follows, or in secret. */
export class EarlyReads {
  private steps: readonly Step[] = [];
  /** The last message of it; 0 before the first one. */
  readTo = 0;

  add(to: number, count: number): void {
    this.readTo = Math.max(this.readTo, to);
    this.steps = [...this.steps, { to, count }];
  }

  /** How much of it lies behind the message to which Telegram knows the topic read. */
  after(toldTo: number): number {
    this.steps = this.steps.filter(({ to }) => to > toldTo);
    return this.steps.reduce((sum, { count }) => sum + count, 0);
  }
}
