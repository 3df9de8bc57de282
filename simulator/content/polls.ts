/*
 * Makes poll messages from short plans and recounts them when votes change. `pollContent` builds
 * the poll without results and passes it through `withVotes`, which fills in counts, shares and
 * the user's choice. `withVotes` reads `is_closed` from the poll it is given, so that must be set
 * before.
 */
import type * as td from "../../protocol/generated/td.ts";
import { make } from "../core/make.ts";
import { seedOf } from "../core/random.ts";
import { formatted } from "../text/markup.ts";
import { plainText } from "../text/plainText.ts";

interface PollPlan {
  readonly question: string;
  readonly options: readonly (readonly [text: string, votes: number])[];
  /**
   * The option's index. The user's vote isn't added to the counts, so `votes` has to include it.
   */
  readonly chosen?: number;
  /** The right answer makes it a quiz. */
  readonly right?: number;
  readonly explanation?: string;
  readonly isPublic?: boolean;
  readonly allowsMore?: boolean;
  readonly isClosed?: boolean;
}

/** Whole percentages that add up to 100, as Telegram shows them. */
function percentages(votes: readonly number[]): number[] {
  const total = votes.reduce((sum, count) => sum + count, 0);
  // Without votes the shares would be 0 / 0, so they stay at zero and don't add up to 100.
  if (total === 0) return votes.map(() => 0);
  const exact = votes.map((count) => (count * 100) / total);
  const result = exact.map(Math.floor);
  // Rounding down loses points, which go to the largest fractions. Votes of 3, 2 and 1 give 50, 33
  // and 16; the missing point goes to 16.67, making it 17. Equal fractions keep the order of the
  // options.
  const rest = exact.map((value, index) => ({ index, part: value % 1 })).sort((a, b) => b.part - a.part);
  let missing = 100 - result.reduce((sum, value) => sum + value, 0);
  for (const { index } of rest) if (missing-- > 0) result[index] = (result[index] as number) + 1;
  return result;
}

/** The poll with other votes: counts, shares and what the user chose. */
export function withVotes(poll: td.poll, votes: readonly number[], chosen: readonly number[]): td.poll {
  const shares = percentages(votes);
  return {
    ...poll,
    can_see_results: chosen.length > 0 || poll.is_closed,
    total_voter_count: votes.reduce((sum, count) => sum + count, 0),
    options: poll.options.map((option, index) => ({
      ...option,
      voter_count: votes[index] ?? 0,
      vote_percentage: shares[index] ?? 0,
      is_chosen: chosen.includes(index),
    })),
  };
}

export function pollContent(plan: PollPlan): td.messagePoll {
  // Derived from the question, so equal questions share an id. A `BigInt` is needed because
  // numbers this large lose their last digits otherwise.
  const id = String(5_000_000_000_000_000_000n + BigInt(seedOf(plan.question)));
  // A quiz keeps its right answer and explanation back while the plan has no `chosen`.
  const poll = make<td.poll>({
    "@type": "poll",
    id,
    question: formatted(plan.question),
    options: plan.options.map(([text], index) =>
      make<td.pollOption>({ "@type": "pollOption", id: String(index), text: formatted(text) }),
    ),
    option_order: plan.options.map((_, index) => index),
    is_anonymous: !plan.isPublic,
    can_get_voters: plan.isPublic ?? false,
    allows_multiple_answers: plan.allowsMore ?? false,
    allows_revoting: plan.right === undefined,
    is_closed: plan.isClosed ?? false,
    type:
      plan.right === undefined
        ? { "@type": "pollTypeRegular" }
        : {
            "@type": "pollTypeQuiz",
            correct_option_ids: plan.chosen === undefined ? [] : [plan.right],
            explanation: plainText(plan.chosen === undefined ? "" : (plan.explanation ?? "")),
          },
  });
  const votes = plan.options.map(([, count]) => count);
  return make<td.messagePoll>({
    "@type": "messagePoll",
    poll: withVotes(poll, votes, plan.chosen === undefined ? [] : [plan.chosen]),
    description: plainText(""),
  });
}
