import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { PinTries } from "./PinTries.ts";

export const shortestPin = 4;
export const longestPin = 12;

/** Whoever types no further for so long has typed all of their PIN. Slow people need longer between two digits. */
const shortestRestMs = 1500;
const longestRestMs = 5000;
/** What was typed while the processor was busy arrives within this time. */
const lateDigitMs = 100;

interface PinPadActions {
  /** True opens the program. */
  readonly verify: (pin: string) => boolean;
  readonly tries: Pick<PinTries, "fail" | "takeBack" | "pause">;
  /** Gives up what the PIN protects, then the PIN. */
  readonly reset: () => Promise<void>;
  readonly onWrongPin: () => void;
  readonly onResetFailed: (error: unknown) => void;
}

/**
 * What is typed on the PIN pad. A PIN needs no confirmation: it opens the program with its last digit. A wrong one may go on
 * to be a longer one, so it is refused only once the user rests or says that this was all.
 *
 * A try buys one PIN of each length: the digits from one place on, as they come. Nobody gets more, however they type.
 */
export class PinPadState extends ChangeNotifier {
  isBusy = false;
  /** The user forgot the PIN, and is asked whether to give up the accounts for it. */
  isResetShown = false;
  /** After such a rest what comes next is no longer a part of the PIN. */
  restMs = shortestRestMs;
  /** The last one is what the pad shows. Those before were refused, but somebody slow may still be in the middle of them. */
  private beginnings: readonly string[] = [""];
  /** What is shown is no PIN so far, and was counted as a wrong one. */
  private isCounted = false;
  private lastDigitAt = 0;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly actions: PinPadActions) {
    super();
  }

  get entered(): string {
    return this.beginnings.at(-1)!;
  }

  /** Seconds until digits are taken again. */
  get pause(): number {
    return this.isCounted ? 0 : Math.ceil(this.actions.tries.pause / 1000);
  }

  append(digit: string): void {
    if (this.isBusy || this.isResetShown || this.pause > 0) return;
    this.notePace();
    this.beginnings = this.beginnings
      .map((digits) => digits + digit)
      .filter((digits) => digits.length <= longestPin);
    const pin = this.beginnings.findIndex((digits) => this.actions.verify(digits));
    if (pin >= 0) {
      this.isBusy = true;
      // Its own first digits were counted as wrong ones.
      this.actions.tries.takeBack(this.beginnings.length - pin - (this.isCounted ? 0 : 1));
    } else if (this.entered.length >= shortestPin && !this.isCounted) this.miss();
    if (this.entered.length === longestPin) this.rest();
    this.waitForRest();
    this.notifyListeners();
  }

  backspace(): void {
    if (this.isBusy || this.isResetShown) return;
    this.begin(this.entered.slice(0, -1));
  }

  /** The user waits: what they typed was all of it. */
  rest(): void {
    if (this.entered.length < shortestPin || this.isBusy) return;
    if (!this.isCounted) this.miss();
    this.conclude(this.beginnings);
  }

  /** The user says that this was all. */
  submit(): void {
    if (this.entered !== "" && !this.isBusy) this.conclude();
  }

  showReset(isShown: boolean): void {
    if (this.isBusy) return;
    this.isResetShown = isShown;
    this.begin("");
  }

  async reset(): Promise<void> {
    if (this.isBusy) return;
    this.isBusy = true;
    this.notifyListeners();
    try {
      await this.actions.reset();
    } catch (error) {
      this.isBusy = false;
      this.notifyListeners();
      this.actions.onResetFailed(error);
    }
  }

  override dispose(): void {
    clearTimeout(this.timer);
    super.dispose();
  }

  /** `before` may still become a PIN with the digits that follow. */
  private begin(digits: string, before: readonly string[] = []): void {
    // During a pause there is nothing to go on with.
    this.beginnings = this.actions.tries.pause > 0 ? [""] : [...before, digits];
    this.isCounted = false;
    this.waitForRest();
    this.notifyListeners();
  }

  private miss(): void {
    this.isCounted = true;
    this.actions.tries.fail();
  }

  private conclude(before?: readonly string[]): void {
    if (this.endsWithPin()) {
      this.isBusy = true;
      this.notifyListeners();
      return;
    }
    this.begin("", before);
    this.actions.onWrongPin();
  }

  /** Who notices a wrong PIN types the right one after it. That is another try, and counted as one. */
  private endsWithPin(): boolean {
    const { entered } = this;
    if (entered.length < 2 * shortestPin || this.actions.tries.pause > 0) return false;
    // Counted in any case: whoever puts digits before a PIN that they know tries those out, too.
    this.miss();
    // Longer ones first: one PIN may end with the other.
    for (let length = entered.length - 1; length >= shortestPin; length--)
      if (this.actions.verify(entered.slice(-length))) return true;
    return false;
  }

  private notePace(): void {
    const now = performance.now();
    const gap = this.entered === "" ? 0 : now - this.lastDigitAt;
    this.restMs = Math.min(longestRestMs, Math.max(shortestRestMs, 2 * gap));
    this.lastDigitAt = now;
  }

  private waitForRest(): void {
    clearTimeout(this.timer);
    if (this.isBusy || this.entered.length < shortestPin) return;
    this.timer = setTimeout(() => {
      this.timer = setTimeout(() => this.rest(), lateDigitMs);
    }, this.restMs);
  }
}
