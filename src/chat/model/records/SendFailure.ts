/** What Telegram refused of something that the user sent. */
export interface SendFailure {
  readonly error: unknown;
  /**
   * "message": it stays in the transcript as a failed message that `retryMessage` sends again. "none":
   * there is nothing to keep. "sent": it arrived although the user had taken it back, and can't be
   * deleted.
   */
  readonly keptAs: "message" | "none" | "sent";
}
