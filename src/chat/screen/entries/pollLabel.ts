import { oneLine } from "../../../base/oneLine.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { formatNumber } from "../../../l10n/formats.ts";
import { listed } from "../../../l10n/listed.ts";
import { MessagePoll, type MessagePollOption } from "../../../records/MessagePoll.ts";

/** Telegram takes fewer. */
const mostOptions = 50;

/** A poll in words: its question, the answers, and once there is something to see, how they share the votes. */
export function pollLabel(poll: MessagePoll): string {
  const showsResults = MessagePoll.showsResults(poll);
  return listed(
    oneLine(poll.question.text),
    ...poll.options
      .slice(0, mostOptions)
      .map((option) => (showsResults ? resultOf(option, poll) : oneLine(option.text.text))),
    poll.isClosed && AppStrings.t("pollFinalResults"),
  );
}

function resultOf(option: MessagePollOption, { canSeeResults }: MessagePoll): string {
  const parts = [
    oneLine(option.text.text),
    canSeeResults && formatNumber(option.percentage / 100, { style: "percent" }),
    option.isChosen && AppStrings.t("pollChosen"),
    option.isCorrect && AppStrings.t("pollCorrect"),
  ];
  return parts.filter(Boolean).join(" ");
}
