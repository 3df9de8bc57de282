/** Where something stands in a feed of many channels. */
export interface FeedPosition {
  /** Seconds since 1970. */
  readonly date: number;
  readonly chatId: number;
  readonly messageId: number;
}

export const FeedPosition = {
  /** Below 0 when the first one stands above: the newest comes first. */
  compare: (a: FeedPosition, b: FeedPosition): number =>
    b.date - a.date || b.chatId - a.chatId || b.messageId - a.messageId,

  /** Above everything of that second. */
  topOf: (date: number): FeedPosition => ({
    date,
    chatId: Number.POSITIVE_INFINITY,
    messageId: Number.POSITIVE_INFINITY,
  }),
};
