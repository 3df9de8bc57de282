import { KeptSettings } from "./KeptSettings.ts";
import { unfinishedText } from "./unfinishedText.ts";

/** A text that Telegram keeps, such as a name. A new one that it doesn't have is there when the user comes back to it. */
export class KeptText extends KeptSettings<{ text: string }> {
  readonly unfinished = unfinishedText(this.td, this.name);

  /** Telegram keeps it in one line. */
  override choose({ text = "" }: { text?: string }, seen?: readonly { text: string }[]): void {
    super.choose({ text: text.trim().replaceAll(/\s+/g, " ") }, seen);
  }

  get refused(): string | undefined {
    return this.unfinished.content;
  }

  protected override refuse(error: unknown, change: { text?: string }): void {
    this.unfinished.keep(change.text);
    super.refuse(error, change);
  }
}
