/**
 * One row of the conversation: messages, or what is said above them. That is a row of its own, since it comes and
 * goes with what is loaded before, when the messages below it mustn't move.
 */
export type TranscriptEntry = MessageEntry | HeadingEntry;

export interface MessageEntry {
  readonly key: string;
  /** One, or several that were sent together; the oldest first. The records are the model's. */
  readonly messageIds: readonly number[];
  /** It says the same as the message before it. */
  readonly isRepeat: boolean;
}

export interface HeadingEntry {
  readonly key: string;
  /** The first message below. */
  readonly above: number;
  /** "New messages below". */
  readonly hasUnreadDivider: boolean;
  /** In Unix seconds. */
  readonly time: number | undefined;
}

export interface AdEntry {
  readonly key: string;
  readonly adSlot: number;
}

export function headingKey(key: string): string {
  return `above-${key}`;
}

/** The next messages at an end of what is loaded were refused. */
export interface EndEntry {
  readonly key: string;
  readonly end: "olderEnd" | "newerEnd";
}
