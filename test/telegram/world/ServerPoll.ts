import type { Written } from "../scheme/Tl.ts";
import { peerOf } from "./tlPeer.ts";

/** A poll or quiz. Where it is forwarded, it is the same one. */
export interface ServerPoll {
  poll: Written<"Poll">;
  /** By user: the options they chose. */
  readonly votes: Map<number, readonly string[]>;
  /** The right options of a quiz. */
  readonly correct?: readonly string[];
  readonly solution?: string;
}

/** Options are named by bytes. */
export const optionOf = (bytes: Buffer): string => bytes.toString("latin1");
export const optionNumber = (index: number): string => String(index);
const bytesOf = (option: string) => Buffer.from(option, "latin1");

interface PollPlan {
  readonly question: string;
  readonly answers: readonly string[];
  /** The index of the right answer makes it a quiz. */
  readonly correct?: readonly number[];
  readonly solution?: string;
}

export function makePoll(
  id: number,
  { question, answers, correct, solution }: PollPlan,
  more: Partial<Written<"Poll">> = {},
): ServerPoll {
  const textOf = (text: string) => ({ _: "textWithEntities", text, entities: [] }) as const;
  return {
    poll: {
      _: "poll",
      id,
      question: textOf(question),
      answers: answers.map((text, index) => ({
        _: "pollAnswer",
        text: textOf(text),
        option: bytesOf(optionNumber(index)),
      })),
      quiz: correct !== undefined,
      revoting_disabled: correct !== undefined,
      hash: id,
      ...more,
    },
    votes: new Map(),
    correct: correct?.map(optionNumber),
    solution,
  };
}

/** Without a viewer as everybody may know them; a client keeps what it knows of its own vote then. */
export function tlPollResults(
  { poll, votes, correct, solution }: ServerPoll,
  viewer?: number,
): Written<"PollResults"> {
  const mine = viewer === undefined ? undefined : votes.get(viewer);
  const isShown = viewer === undefined || mine !== undefined || poll.closed;
  const areCounted = !poll.hide_results_until_close || poll.closed;
  const votersOf = (option: string) => [...votes].filter(([, chosen]) => chosen.includes(option));
  const firstOf = (voters: readonly (readonly [number, unknown])[]) =>
    poll.public_voters ? voters.slice(0, 3).map(([id]) => peerOf(id)) : undefined;
  return {
    _: "pollResults",
    min: viewer === undefined,
    total_voters: votes.size,
    recent_voters: firstOf([...votes]),
    solution: mine && solution,
    solution_entities: mine && solution ? [] : undefined,
    results: isShown
      ? (poll.answers ?? []).flatMap((answer) => {
          if (answer._ !== "pollAnswer") return [];
          const option = optionOf(answer.option);
          const voters = votersOf(option);
          return {
            _: "pollAnswerVoters",
            option: answer.option,
            chosen: mine?.includes(option),
            correct: (mine || poll.closed) && correct?.includes(option),
            voters: areCounted ? voters.length : undefined,
            recent_voters: areCounted ? (firstOf(voters) ?? []) : undefined,
          };
        })
      : undefined,
  };
}
