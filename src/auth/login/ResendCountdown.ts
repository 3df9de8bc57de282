import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { passedTime } from "../../base/passedTime.ts";

const waitSeconds = 60;

/** Counts the seconds until a login code may be asked for again. */
export class ResendCountdown extends ChangeNotifier {
  /** Whole seconds; 0 when another code may be asked for. */
  remaining = 0;
  private deadline: number | null = null;
  private timer: ReturnType<typeof setInterval> | undefined;

  get isStarted(): boolean {
    return this.deadline !== null;
  }

  start(): void {
    clearInterval(this.timer);
    this.deadline = passedTime() + waitSeconds * 1000;
    this.timer = setInterval(() => this.update(), 1000);
    this.update();
  }

  stop(): void {
    clearInterval(this.timer);
    this.deadline = null;
    this.setRemaining(0);
  }

  override dispose(): void {
    clearInterval(this.timer);
    super.dispose();
  }

  private update(): void {
    const left = Math.max(0, Math.ceil((this.deadline! - passedTime()) / 1000));
    if (left === 0) clearInterval(this.timer);
    this.setRemaining(left);
  }

  private setRemaining(seconds: number): void {
    if (seconds === this.remaining) return;
    this.remaining = seconds;
    this.notifyListeners();
  }
}
