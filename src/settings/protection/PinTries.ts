import { passedTime } from "../../base/passedTime.ts";
import type { Preferences } from "../../platform/Preferences.ts";
import { remember } from "../../platform/remember.ts";

const key = "zelk.appLock.wrongPins";
const freeTries = 10;
const pauseMs = 30_000;
const memoryMs = 60 * 60_000;

/**
 * Whoever typed ten wrong PINs within an hour waits after each further one: nobody tries them all out. Time alone brings
 * free tries back, neither loading the program anew nor a PIN that opens it. So a decoy PIN helps nobody to guess on, and
 * behaves like the real one.
 */
export class PinTries {
  /** When each wrong PIN was typed. */
  private times: readonly number[];

  constructor(private readonly preferences: Preferences) {
    const stored = (preferences.getStringList(key) ?? []).map(Number).filter(Number.isFinite);
    // The machine's clock may have been ahead.
    this.times = stored.map((time) => Math.min(time, now()));
  }

  /** Milliseconds until another PIN is taken. */
  get pause(): number {
    const { recent } = this;
    return recent.length < freeTries ? 0 : Math.max(0, recent.at(-1)! + pauseMs - now());
  }

  fail(): void {
    this.set([...this.recent, now()]);
  }

  /** The last ones were no wrong PINs after all. */
  takeBack(count: number): void {
    if (count > 0) this.set(this.times.slice(0, -count));
  }

  /** There is another PIN to guess, or none. */
  forget(): void {
    this.set([]);
  }

  private get recent(): readonly number[] {
    return this.times.filter((time) => time > now() - memoryMs);
  }

  private set(times: readonly number[]): void {
    this.times = times;
    remember(this.preferences, key, times.length === 0 ? undefined : times.map(String));
  }
}

/** Goes on evenly while the program runs, whatever is done to the machine's clock. */
function now(): number {
  return Math.round(performance.timeOrigin + passedTime());
}
