import { sameData } from "../../../base/sameData.ts";
import { isSameText } from "../outbox/isSameText.ts";
import { type ComposedText, emptyText } from "../records/TextEntityInput.ts";
import type { KeptMessage } from "./FormContents.ts";
import { merged } from "./merged.ts";

/** Of a long text that is written without a line, Telegram gets the last ones within moments. */
const mostPossible = 10;

/**
 * The text of the next message, which all devices of the user write together. It decides whose words stand, and asks
 * nobody: who changed a text after seeing it is right, and of what two wrote unseen, both stays.
 */
export class SharedDraft {
  /** What the user sees. */
  text: ComposedText;
  /** The last text that Telegram is known to have or was told; undefined when it refused. */
  latest: ComposedText | undefined;
  /** What Telegram may have because of this device, the oldest first. Once it has the latest for certain, only that. */
  private possible: readonly string[];
  /** TDLib has said what Telegram has. Nothing is written over a draft before that. */
  isHeard = false;
  /** TDLib repeats what it is told before it answers. */
  private unanswered = 0;

  constructor(kept?: KeptMessage) {
    const { text, earlier, isTold } = kept ?? { text: emptyText, earlier: [], isTold: true };
    this.text = text;
    this.latest = isTold ? text : undefined;
    this.possible = [...new Set([...earlier, text.text])];
  }

  /** For the next run. */
  get kept(): KeptMessage | undefined {
    const text = this.written;
    if (!this.isAgreed) return { text, earlier: this.possible };
    return text.text === "" ? undefined : { text, earlier: [], isTold: true };
  }

  /** What Telegram has to be told: an object of its own each time, since the same words may be told again. */
  get untold(): ComposedText | undefined {
    return this.isHeard && !this.isLatest ? { ...this.written } : undefined;
  }

  private get written(): ComposedText {
    return this.text.text.trim() === "" ? emptyText : this.text;
  }

  private get isLatest(): boolean {
    return this.latest !== undefined && sameData(this.latest, this.written);
  }

  /** Whoever changes it now has seen it. */
  private get isAgreed(): boolean {
    return this.isLatest && this.possible.length === 1;
  }

  /** Telegram is being told: from now on it may have this. `answer` or `refuse` follows. */
  tell(text: ComposedText): void {
    this.unanswered += 1;
    this.latest = text;
    const [first, ...others] = this.possible.filter((one) => one !== text.text);
    this.possible = [first ?? [], ...others.slice(2 - mostPossible), text.text].flat();
  }

  /** Telegram may still have an older text. */
  get isUncertain(): boolean {
    return this.unanswered === 0 && this.isLatest && !this.isAgreed;
  }

  /** Telegram has this text for certain, unless something else came or was refused meanwhile. */
  confirm(text: ComposedText): void {
    if (this.latest === text) this.possible = [text.text];
  }

  answer(): void {
    this.unanswered -= 1;
  }

  /** Telegram didn't take it. */
  refuse(text: ComposedText): void {
    if (this.latest === text) this.latest = undefined;
  }

  /** TDLib says what Telegram has. It may be older than what it was told, and repeats that, too. */
  hear(theirs: ComposedText): void {
    this.isHeard = true;
    const isOurs = this.possible.some((text) => isSameText(text, theirs.text));
    if (isOurs && this.unanswered > 0) return;
    if (this.isAgreed) {
      if (!sameData(theirs, this.written)) this.text = theirs;
      this.possible = [theirs.text];
    } else if (!isOurs) {
      this.text = merged(theirs, this.text, this.possible);
      this.possible = [theirs.text, ...this.possible.slice(1)];
    }
    // It may have changed the formatting, and would do so each time.
    if (!isOurs || !this.latest || !isSameText(this.latest.text, theirs.text)) this.latest = theirs;
  }
}
