import type { Sound } from "../VoicePlayer.ts";

/** A file that is heard by nobody: the test says when it ends. */
export class FakeSound extends EventTarget implements Sound {
  /** Every one that was made, the latest last. */
  static made: FakeSound[] = [];
  /** Nothing can be heard yet. */
  static isSlow = false;

  src = "";
  currentTime = 0;
  duration = Number.NaN;
  isPaused = true;

  constructor() {
    super();
    FakeSound.made.push(this);
  }

  /** What is heard now, by address. */
  static get heard(): string[] {
    return FakeSound.made.filter((sound) => !sound.isPaused).map((sound) => sound.src);
  }

  async play(): Promise<void> {
    this.isPaused = false;
    this.dispatchEvent(new Event("play"));
    if (!FakeSound.isSlow) this.dispatchEvent(new Event("playing"));
  }

  pause(): void {
    if (this.isPaused) return;
    this.isPaused = true;
    this.dispatchEvent(new Event("pause"));
  }

  end(): void {
    this.pause();
    this.dispatchEvent(new Event("ended"));
  }

  load(): void {}

  removeAttribute(): void {
    this.src = "";
  }
}
