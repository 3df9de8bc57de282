import type { $FunctionName } from "../protocol/generated/td.ts";

/** How Telegram's servers answer requests of one kind. */
export interface AnswerRule {
  /** Milliseconds until the answer, or between which two. `latency` when absent. */
  readonly takes?: number | readonly [from: number, to: number];
  /** The share of them that is refused: 0.2 is one in five. */
  readonly refused?: number;
  /** "429 Too Many Requests: retry after 5"; 400 without a code. When absent one of those that Telegram often has. */
  readonly error?: string;
  /** The share of these that Telegram has done all the same: TDLib gave up on them after a minute of errors. */
  readonly done?: number;
  /**
   * TDLib turns a message down at once, by an error, or Telegram does it later, by `updateMessageSendFailed`.
   * When absent, now this and now that.
   */
  readonly isRefusedAtOnce?: boolean;
}

/**
 * Rules by request; "*" is for whatever has none of its own, `sendMessage` for all messages on their way. What TDLib
 * knows itself it always answers at once: a rule can only refuse it, and has to name it for that.
 */
export type AnswerRules = { readonly [name in $FunctionName | "*"]?: AnswerRule } & {
  /** Other numbers give other delays and refusals. */
  readonly seed?: number;
};
