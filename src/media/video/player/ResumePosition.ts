import { Reader } from "../../../base/Reader.ts";
import type { Preferences } from "../../../platform/Preferences.ts";
import { StoredValue } from "../../../platform/StoredValue.ts";
import type { VideoSplitSession } from "../VideoSplitSession.ts";

/** In seconds of the video. */
const shortestVideo = 11;
const earliest = 3;
const endMargin = 8;
const step = 2;
/** They are written with every other preference. */
const mostKept = 100;

/** In milliseconds, by message, the latest first. */
type Positions = Readonly<Record<string, number>>;
const readPositions: Reader<Positions> = Reader.record(Reader.number);

/** Where the user stopped watching the video of one message. */
export class ResumePosition {
  private readonly positions: StoredValue<Positions>;
  private readonly message: string;
  private readonly isKept: boolean;
  private lastStored = 0;

  constructor(
    preferences: Preferences,
    { chatId, messageId, isFleeting = false }: Pick<VideoSplitSession, "chatId" | "messageId" | "isFleeting">,
  ) {
    this.positions = new StoredValue(preferences, "videoPositions", (stored = {}) => readPositions(stored));
    this.message = `${chatId}.${messageId}`;
    this.isKept = !isFleeting;
  }

  /** In seconds; 0 for a video that begins at its start. */
  load(duration: number): number {
    if (!this.isKept || !(duration > shortestVideo)) return 0;
    const position = (this.positions.value[this.message] ?? 0) / 1000;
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
    const isWorthIt = position >= earliest && !isOver;
    const known = this.positions.value;
    if (!isWorthIt && !(this.message in known)) return;
    const others = Object.entries(known).filter(([message]) => message !== this.message);
    const own = isWorthIt ? [[this.message, Math.floor(position * 1000)] as const] : [];
    const latest = Object.fromEntries([...own, ...others].slice(0, mostKept));
    // The host says itself when it can't write.
    this.positions.set(latest).catch(() => {});
  }
}
