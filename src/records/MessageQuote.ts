/** A part of a message that somebody chose to answer, or a message of another chat as its answer tells it. */
export interface MessageQuote {
  /** Empty when the answer doesn't say. */
  readonly text: string;
  /** Unix time, seconds. */
  readonly date?: number;
  /** A user, or a chat when below 0. */
  readonly senderId?: number;
  /** Of somebody without an account that one may know, or who signed a post. */
  readonly senderName?: string;
}
