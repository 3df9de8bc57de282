import type { Preferences } from "../../platform/Preferences.ts";
import { remember } from "../../platform/remember.ts";

const countKey = "zelk.appLock.wrongPins";
const freeTries = 10;
const pauseMs = 30_000;

/** Counts wrong PINs. After many of them each further one takes its time: nobody tries them all out. */
export class PinTries {
  private count: number;
  private nextAt = 0;

  constructor(private readonly preferences: Preferences) {
    this.count = preferences.getInt(countKey) ?? 0;
    // To load the program anew is no way around it.
    this.wait();
  }

  /** Milliseconds until another PIN is taken. */
  get pause(): number {
    return Math.max(0, this.nextAt - performance.now());
  }

  fail(): void {
    this.count += 1;
    remember(this.preferences, countKey, this.count);
    this.wait();
  }

  succeed(): void {
    if (this.count > 0) remember(this.preferences, countKey, undefined);
    this.count = 0;
    this.nextAt = 0;
  }

  private wait(): void {
    if (this.count >= freeTries) this.nextAt = performance.now() + pauseMs;
  }
}
