import { useState } from "react";
import { ProgressRing } from "../../../components/controls/ProgressRing.tsx";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { MessagePoll } from "../../../records/MessagePoll.ts";
import { FormattedTextView } from "../../richText/FormattedTextView.tsx";
import type { ContentProps } from "../ContentProps.ts";
import { CardBubble } from "./CardBubble.tsx";
import { EmojiText } from "./EmojiText.tsx";
import styles from "./PollContent.module.css";
import { PollOptions } from "./PollOptions.tsx";
import { PollResults } from "./PollResults.tsx";

/** A question with its answers to choose from or, for those who have chosen, with what the others say. */
export function PollContent(props: ContentProps) {
  const { message, interactions } = props;
  const poll = message.poll!;
  const { l10n, t } = useL10n();
  /** What is being sent. */
  const [voting, setVoting] = useState<readonly number[]>();
  const vote = (optionIds: readonly number[]) => {
    if (voting) return;
    setVoting(optionIds);
    void interactions.onVote(message, optionIds).finally(() => setVoting(undefined));
  };
  const showsResults = MessagePoll.showsResults(poll);
  const canRetract = MessagePoll.hasVoted(poll) && poll.allowsRevoting && !poll.isClosed && poll.canVote;
  return (
    <CardBubble {...props} className={styles.card} foot={t("pollVoteCount", { value1: poll.voterCount })}>
      <div className={styles.question}>
        <EmojiText {...poll.question} />
      </div>
      {poll.description && <FormattedTextView {...poll.description} />}
      <div className={styles.kind}>{l10n(kindOf(poll))}</div>
      {showsResults ? <PollResults poll={poll} /> : <PollOptions poll={poll} voting={voting} onVote={vote} />}
      {poll.explanation && (
        <div className={styles.explanation}>
          <AppIcon icon="lightbulb" size={17} />
          <FormattedTextView {...poll.explanation} />
        </div>
      )}
      {canRetract && (
        <Pressable className={styles.button} aria-busy={voting !== undefined} onTap={() => vote([])}>
          {voting ? <ProgressRing size={16} color="currentColor" /> : l10n("pollRetract")}
        </Pressable>
      )}
    </CardBubble>
  );
}

function kindOf(poll: MessagePoll) {
  const { isClosed, isQuiz, isAnonymous, canSeeResults } = poll;
  if (isClosed) return "pollFinalResults";
  if (MessagePoll.hasVoted(poll) && !canSeeResults) return "pollResultsLater";
  if (isQuiz) return "pollQuiz";
  return isAnonymous ? "pollAnonymous" : "pollPublic";
}
