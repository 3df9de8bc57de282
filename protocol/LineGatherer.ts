/** Longer messages would keep the other side waiting for the first line in them. */
const maxLength = 32 * 1024;

/** Lets lines that are made in one go leave as one message: each message costs far more than a line. */
export class LineGatherer {
  private lines = "";

  /** `schedule` calls back once the current work is done. */
  constructor(
    private readonly send: (lines: string) => void,
    private readonly schedule: (flush: () => void) => void,
  ) {}

  add(lines: string): void {
    if (this.lines === "") {
      this.lines = lines;
      this.schedule(() => this.flush());
    } else this.lines += `\n${lines}`;
    if (this.lines.length > maxLength) this.flush();
  }

  /** Sends what is there now. */
  flush(): void {
    if (this.lines === "") return;
    const lines = this.lines;
    this.lines = "";
    this.send(lines);
  }
}
