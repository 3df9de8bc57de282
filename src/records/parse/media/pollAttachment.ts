import type * as td from "../../../../protocol/generated/td.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { MessagePoll, MessagePollOption } from "../../MessagePoll.ts";
import { readText } from "../readText.ts";
import type { FormattedText } from "../text/FormattedText.ts";
import { textEntities } from "../text/textEntities.ts";

export function pollAttachment(content: td.MessageContent | undefined): MessagePoll | undefined {
  if (content?.["@type"] !== "messagePoll") return undefined;
  const poll = TdJson.obj(content, "poll");
  if (!poll) return undefined;
  const type = TdJson.obj(poll, "type");
  const quiz = type?.["@type"] === "pollTypeQuiz" ? type : undefined;
  const correct = TdJson.integerArray(quiz, "correct_option_ids") ?? [];
  const options = (TdJson.objects(poll, "options") ?? []).map((option, id) =>
    pollOption(option, id, correct.includes(id)),
  );
  return {
    question: formattedText(TdJson.obj(poll, "question")),
    description: textIfAny(TdJson.obj(content, "description")),
    options: inOrder(options, TdJson.integerArray(poll, "option_order") ?? []),
    voterCount: TdJson.integer(poll, "total_voter_count") ?? 0,
    isQuiz: quiz !== undefined,
    isAnonymous: TdJson.boolean(poll, "is_anonymous") ?? false,
    isClosed: TdJson.boolean(poll, "is_closed") ?? false,
    canSeeResults: TdJson.boolean(poll, "can_see_results") ?? true,
    allowsSeveral: TdJson.boolean(poll, "allows_multiple_answers") ?? false,
    allowsRevoting: TdJson.boolean(poll, "allows_revoting") ?? false,
    canVote: TdJson.obj(poll, "vote_restriction_reason") === undefined,
    explanation: textIfAny(TdJson.obj(quiz, "explanation")),
  };
}

function pollOption(option: td.pollOption, id: number, isCorrect: boolean): MessagePollOption {
  return {
    id,
    text: formattedText(TdJson.obj(option, "text")),
    voterCount: TdJson.integer(option, "voter_count") ?? 0,
    percentage: TdJson.integer(option, "vote_percentage") ?? 0,
    isChosen: TdJson.boolean(option, "is_chosen") ?? false,
    isCorrect,
  };
}

/** TDLib may mix the options for each user; none gets lost when it names only some. */
function inOrder(options: readonly MessagePollOption[], order: readonly number[]): MessagePollOption[] {
  const named = new Set(order);
  return [
    ...[...named].flatMap((id) => options[id] ?? []),
    ...options.filter((option) => !named.has(option.id)),
  ];
}

function formattedText(text: td.formattedText | undefined): FormattedText {
  return { text: readText(text, "text") ?? "", entities: textEntities(text) };
}

function textIfAny(text: td.formattedText | undefined): FormattedText | undefined {
  return readText(text, "text") ? formattedText(text) : undefined;
}
