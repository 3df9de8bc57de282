import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { PinTries } from "./PinTries.ts";

export const shortestPin = 4;
export const longestPin = 12;

interface PinPadActions {
  /** True opens the program. */
  readonly verify: (pin: string) => boolean;
  readonly tries: Pick<PinTries, "fail" | "pause">;
  /** Gives up what the PIN protects, then the PIN. */
  readonly reset: () => Promise<void>;
  readonly onWrongPin: () => void;
  readonly onResetFailed: (error: unknown) => void;
}

/** What is typed on the PIN pad. A PIN needs no confirmation: it opens the program with its last digit. */
export class PinPadState extends ChangeNotifier {
  entered = "";
  isBusy = false;
  /** The user forgot the PIN, and is asked whether to give up the accounts for it. */
  isResetShown = false;
  /** What is typed is no PIN so far, and may go on to be a longer one. */
  private isWrongSoFar = false;

  constructor(private readonly actions: PinPadActions) {
    super();
  }

  /** Seconds until digits are taken again. */
  get pause(): number {
    return this.isWrongSoFar ? 0 : Math.ceil(this.actions.tries.pause / 1000);
  }

  append(digit: string): void {
    if (this.isBusy || this.isResetShown || this.pause > 0) return;
    this.entered += digit;
    if (this.entered.length >= shortestPin) {
      if (this.actions.verify(this.entered)) this.isBusy = true;
      else this.miss();
    }
    this.notifyListeners();
  }

  backspace(): void {
    if (this.isBusy || this.isResetShown) return;
    this.entered = this.entered.slice(0, -1);
    this.isWrongSoFar = false;
    this.notifyListeners();
  }

  showReset(isShown: boolean): void {
    if (this.isBusy) return;
    this.entered = "";
    this.isWrongSoFar = false;
    this.isResetShown = isShown;
    this.notifyListeners();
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

  /** The user waits: what they typed was all of it. */
  rest(): void {
    if (!this.isWrongSoFar) return;
    this.refuse();
    this.notifyListeners();
  }

  private miss(): void {
    if (!this.isWrongSoFar) this.actions.tries.fail();
    this.isWrongSoFar = true;
    if (this.entered.length === longestPin) this.refuse();
  }

  private refuse(): void {
    this.entered = "";
    this.isWrongSoFar = false;
    this.actions.onWrongPin();
  }
}
