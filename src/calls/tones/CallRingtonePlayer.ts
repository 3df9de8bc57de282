import type { CallPhase } from "../manager/ActiveCall.ts";
import incoming from "./incoming.mp3";
import outgoing from "./outgoing.mp3";

const tones: Partial<Record<CallPhase, string>> = { ringingIncoming: incoming, ringingOutgoing: outgoing };

/** Plays what belongs to a call's phase, over and over. */
export class CallRingtonePlayer {
  private sound: HTMLAudioElement | null = null;
  private phase: CallPhase | null = null;

  syncPhase(phase: CallPhase): void {
    if (phase === this.phase) return;
    this.stop();
    this.phase = phase;
    const tone = tones[phase];
    if (!tone) return;
    const sound = new Audio(tone);
    sound.loop = true;
    this.sound = sound;
    this.play(sound);
  }

  stop(): void {
    this.phase = null;
    this.sound?.pause();
    this.sound = null;
  }

  /** In a browser of the user's own, a page that was never clicked may make no sound: the first click lets it. */
  private play(sound: HTMLAudioElement): void {
    sound.play().catch((error: Error) => {
      if (error.name !== "NotAllowedError") return;
      window.addEventListener("pointerdown", () => sound === this.sound && this.play(sound), { once: true });
    });
  }
}
