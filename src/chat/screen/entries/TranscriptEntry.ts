/** One row of the conversation: a message, or several that were sent together. */
export interface TranscriptEntry {
  readonly key: string;
  /** The oldest first. The records are the model's. */
  readonly messageIds: readonly number[];
  /** "New messages below" stands above it. */
  readonly hasUnreadDivider: boolean;
  /** The time said above it, in Unix seconds. */
  readonly separatorTime: number | undefined;
  /** It says the same as the message before it. */
  readonly isRepeat: boolean;
}
