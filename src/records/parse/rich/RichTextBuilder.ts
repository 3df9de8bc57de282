import type { MessageTextEntity } from "../../MessageTextEntity.ts";
import type { FormattedText } from "../text/FormattedText.ts";

/** A text that grows piece by piece, with the entities over it. */
export class RichTextBuilder {
  private readonly parts: string[] = [];
  private readonly entities: MessageTextEntity[] = [];
  /** The last two characters: asking the joined text for them would copy it each time. */
  private ending = "";
  private written = 0;

  /** UTF-16 code units written so far. */
  get length(): number {
    return this.written;
  }

  write(text: string): void {
    if (text === "") return;
    this.parts.push(text);
    this.written += text.length;
    this.ending = (this.ending + text.slice(-2)).slice(-2);
  }

  /** Covers everything from `start` to here, unless that is nothing. */
  entity(
    start: number,
    type: string,
    details: Omit<MessageTextEntity, "offset" | "length" | "type"> = {},
  ): void {
    const length = this.written - start;
    if (length > 0) this.entities.push({ offset: start, length, type, ...details });
  }

  /** Ends the current line, if there is one. */
  lineBreak(): void {
    if (this.written > 0 && !this.ending.endsWith("\n")) this.write("\n");
  }

  /** Leaves one empty line behind the text, if there is any. */
  blankLine(): void {
    if (this.written === 0 || this.ending === "\n\n") return;
    this.write(this.ending.endsWith("\n") ? "\n" : "\n\n");
  }

  build(): FormattedText {
    return { text: this.parts.join(""), entities: this.entities };
  }
}
