/** Changes from elsewhere to a text at which somebody is at work: a sheet, or an input method. */
export class Turns {
  private holders = 0;
  private waiting: (() => void)[] = [];

  /** What comes from elsewhere waits for the returned function. */
  hold(): () => void {
    this.holders += 1;
    return () => {
      this.holders -= 1;
      if (this.holders === 0) for (const change of this.waiting.splice(0)) change();
    };
  }

  get isHeld(): boolean {
    return this.holders > 0;
  }

  get isAnybodyWaiting(): boolean {
    return this.waiting.length > 0;
  }

  take(change: () => void): void {
    if (this.isHeld) this.waiting.push(change);
    else change();
  }
}
