import type { Preferences } from "../../../platform/Preferences.ts";
import { PrefsMigration } from "../../../platform/PrefsMigration.ts";
import type { VideoSplitSession } from "../VideoSplitSession.ts";

/** In seconds of the video. */
const shortestVideo = 11;
const earliest = 3;
const endMargin = 8;
const step = 2;

/** Where the user stopped watching the video of one message. */
export class ResumePosition {
  private readonly key: string;
  private readonly isKept: boolean;
  private lastStored = 0;

  constructor(
    private readonly preferences: Preferences,
    { chatId, messageId, isFleeting = false }: Pick<VideoSplitSession, "chatId" | "messageId" | "isFleeting">,
  ) {
    this.key = `zelk.video.resume.${chatId}.${messageId}`;
    this.isKept = !isFleeting;
  }

  /** In seconds; 0 for a video that begins at its start. */
  async load(duration: number): Promise<number> {
    if (!this.isKept || !(duration > shortestVideo)) return 0;
    await PrefsMigration.migratePrefixedKeys(this.preferences).catch(() => {});
    const position = (this.preferences.getInt(this.key) ?? 0) / 1000;
    return position >= earliest && duration - position > endMargin ? position : 0;
  }

  /** For each moment of playing: stores now and then. */
  follow(position: number, duration: number): void {
    if (Math.abs(position - this.lastStored) >= step) this.store(position, duration);
  }

  store(position: number, duration: number): void {
    this.lastStored = position;
    if (!this.isKept) return;
    const isOver = duration > 0 && duration - position <= endMargin;
    const stored =
      position < earliest || isOver
        ? this.preferences.containsKey(this.key) && this.preferences.remove(this.key)
        : this.preferences.set(this.key, Math.floor(position * 1000));
    // The host says itself when it can't write.
    if (stored) stored.catch(() => {});
  }
}
