import { ChangeNotifier } from "./ChangeNotifier.ts";
import { sameData } from "./sameData.ts";

/**
 * Settings that show at once what the user chose. One request follows the other, so that no late answer brings an older
 * choice back; what is chosen meanwhile goes out together. What Telegram refuses returns to what holds.
 */
export class ChosenSettings<T extends object> extends ChangeNotifier {
  private chosen: Partial<T> = {};
  private isSending = false;

  constructor(
    private held: T,
    /** Gets all settings, as they shall be. */
    private readonly send: (settings: T) => Promise<unknown>,
    private readonly onRefused: (error: unknown) => void,
  ) {
    super();
  }

  get shown(): T {
    return { ...this.held, ...this.chosen };
  }

  /** What holds now, as Telegram tells it. */
  hold(settings: T): void {
    if (sameData(settings, this.held)) return;
    this.held = settings;
    this.notifyListeners();
  }

  choose(change: Partial<T>): void {
    this.chosen = { ...this.chosen, ...change };
    this.notifyListeners();
    if (!this.isSending) void this.sendChosen();
  }

  private async sendChosen(): Promise<void> {
    this.isSending = true;
    while (this.forget((key) => this.chosen[key] === this.held[key])) {
      const { held, chosen } = this;
      try {
        await this.send(this.shown);
        if (this.held === held) this.held = { ...held, ...chosen };
      } catch (error) {
        this.onRefused(error);
      }
      // What was chosen anew meanwhile goes out next.
      this.forget((key) => this.chosen[key] === chosen[key]);
      this.notifyListeners();
    }
    this.isSending = false;
  }

  /** Whether any choice is left. */
  private forget(isDone: (key: keyof T) => boolean): boolean {
    const keys = Object.keys(this.chosen) as (keyof T)[];
    const left = keys.filter((key) => !isDone(key));
    this.chosen = Object.fromEntries(left.map((key) => [key, this.chosen[key]])) as Partial<T>;
    return left.length > 0;
  }
}
