import type { FormattedText } from "./parse/text/FormattedText.ts";

export interface MessagePollOption {
  /** What a vote names it by. */
  readonly id: number;
  readonly text: FormattedText;
  readonly voterCount: number;
  /** From 0 to 100. */
  readonly percentage: number;
  readonly isChosen: boolean;
  /** Only of a quiz that the user has answered. */
  readonly isCorrect: boolean;
}

export interface MessagePoll {
  readonly question: FormattedText;
  /** What is to be known before answering. */
  readonly description?: FormattedText;
  /** In the order in which they are shown. */
  readonly options: readonly MessagePollOption[];
  readonly voterCount: number;
  readonly isQuiz: boolean;
  readonly isAnonymous: boolean;
  readonly isClosed: boolean;
  /** Of some polls nobody sees them before the end. */
  readonly canSeeResults: boolean;
  readonly allowsSeveral: boolean;
  /** A vote can be taken back. */
  readonly allowsRevoting: boolean;
  /** The user may vote here at all. */
  readonly canVote: boolean;
  /** Of a quiz, once it is answered. */
  readonly explanation?: FormattedText;
}

export const MessagePoll = {
  hasVoted: (poll: MessagePoll): boolean => poll.options.some((option) => option.isChosen),

  /** Shows counts instead of what to choose from. */
  showsResults: (poll: MessagePoll): boolean => poll.isClosed || MessagePoll.hasVoted(poll),
};
