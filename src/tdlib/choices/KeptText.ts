import { remember } from "../../platform/remember.ts";
import { KeptSettings } from "./KeptSettings.ts";

/** A text that Telegram keeps, such as a name. What it didn't take is there again when the user comes back to it. */
export class KeptText extends KeptSettings<{ text: string }> {
  /** Telegram keeps it in one line. */
  override choose({ text = "" }: { text?: string }): void {
    super.choose({ text: text.trim().replaceAll(/\s+/g, " ") });
  }

  /** What the user wrote last, if it wasn't taken. */
  get refused(): string | undefined {
    return this.td.preferences.getString(this.refusedKey);
  }

  forgetRefused(): void {
    remember(this.td.preferences, this.refusedKey, undefined);
  }

  protected override refuse(error: unknown, change: { text?: string }): void {
    remember(this.td.preferences, this.refusedKey, change.text);
    super.refuse(error, change);
  }

  private get refusedKey(): string {
    return `refused.${this.name}`;
  }
}
