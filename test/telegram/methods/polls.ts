import { TelegramError } from "../line/TelegramSession.ts";
import type { Read, Written } from "../scheme/Tl.ts";
import type { TelegramAccount } from "../TelegramAccount.ts";
import { makePoll, optionOf, type ServerPoll, tlPollResults } from "../world/ServerPoll.ts";
import { now } from "../world/time.ts";
import { peerOf } from "../world/tlPeer.ts";
import type { Methods } from "./Methods.ts";

/** Votes in polls and quizzes. */
export const polls: Methods = {
  "messages.sendVote": (account, { peer, msg_id, options }) => {
    const poll = pollOf(account, peer, msg_id);
    const chat = account.chatOf(peer);
    if (poll.poll.closed) throw new TelegramError(400, "MESSAGE_POLL_CLOSED");
    if (poll.poll.revoting_disabled && poll.votes.has(account.me))
      throw new TelegramError(400, "REVOTE_NOT_ALLOWED");
    if (options.length > 0) poll.votes.set(account.me, options.map(optionOf));
    else poll.votes.delete(account.me);
    account.neighbours?.tellAll(account, chat, pollUpdate(poll));
    return account.updates(pollUpdate(poll, account.me));
  },
  "messages.getPollResults": (account, { peer, msg_id }) =>
    account.updates(pollUpdate(pollOf(account, peer, msg_id), account.me)),
  "messages.getPollVotes": (account, { peer, id, option, offset, limit }) => {
    const wanted = option && optionOf(option);
    const all = [...pollOf(account, peer, id).votes].filter(
      ([, chosen]) => wanted === undefined || chosen.includes(wanted),
    );
    const start = Number(offset ?? 0);
    const end = start + limit;
    return {
      _: "messages.votesList",
      count: all.length,
      votes: all.slice(start, end).map(([who, [first = ""]]) => ({
        _: "messagePeerVote",
        peer: peerOf(who),
        option: option ?? Buffer.from(first, "latin1"),
        date: now(),
      })),
      next_offset: end < all.length ? String(end) : undefined,
    };
  },
};

/** Without a viewer it is told to everybody. */
export const pollUpdate = (poll: ServerPoll, viewer?: number): Written<"Update"> => ({
  _: "updateMessagePoll",
  poll_id: poll.poll.id,
  poll: poll.poll,
  results: tlPollResults(poll, viewer),
});

/** What the user asks others. */
export function pollOfInput(
  account: TelegramAccount,
  media: Extract<Read<"InputMedia">, { readonly _: "inputMediaPoll" }>,
): ServerPoll {
  const { id: _, answers, question, ...more } = media.poll;
  const plan = {
    question: question.text,
    answers: answers.map(({ text }) => text.text),
    correct: media.correct_answers,
    solution: media.solution,
  };
  return makePoll(account.nextNumber(), plan, { ...more, creator: true });
}

function pollOf(account: TelegramAccount, peer: Read<"InputPeer">, id: number): ServerPoll {
  const { poll } = account.messageOf(account.chatOf(peer), id);
  if (!poll) throw new TelegramError(400, "MESSAGE_ID_INVALID");
  return poll;
}
