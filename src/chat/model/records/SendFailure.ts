/** Something that the user sent and Telegram refused at once. */
export interface SendFailure {
  readonly error: unknown;
  /**
   * "draft": the text is back in the input field. "message": it stays in the transcript as a failed
   * message that `retryMessage` sends again. "none": there is nothing to keep.
   */
  readonly keptAs: "draft" | "message" | "none";
}
