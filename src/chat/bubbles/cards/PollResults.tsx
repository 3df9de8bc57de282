import type { CSSProperties } from "react";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { formatNumber } from "../../../l10n/formats.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { MessagePoll, MessagePollOption } from "../../../records/MessagePoll.ts";
import { EmojiText } from "./EmojiText.tsx";
import styles from "./PollContent.module.css";

interface PollResultsProps {
  poll: MessagePoll;
  onShowVoters: (optionId: number) => void;
}

/** How the answers share the votes, or at least what the user chose. A tap on one tells who gave it. */
export function PollResults({ poll, onShowVoters }: PollResultsProps) {
  const { t } = useL10n();
  const { canSeeResults } = poll;
  return (
    <div className={styles.options}>
      {poll.options.map((option) => {
        const { id, voterCount, percentage } = option;
        const votes = canSeeResults ? t("pollVoteCount", { value1: voterCount }) : undefined;
        const result = (
          <>
            <span className={styles.percentage}>
              {canSeeResults && formatNumber(percentage / 100, { style: "percent" })}
            </span>
            <span className={styles.answer}>
              <EmojiText {...option.text} />
              <Mark option={option} isQuiz={poll.isQuiz} />
            </span>
            <span className={styles.bar} style={{ "--share": `${percentage}%` } as CSSProperties} />
          </>
        );
        return poll.hasKnownVoters && voterCount > 0 ? (
          <Pressable key={id} className={styles.result} tooltip={votes} onTap={() => onShowVoters(id)}>
            {result}
          </Pressable>
        ) : (
          <div key={id} className={styles.result} title={votes}>
            {result}
          </div>
        );
      })}
    </div>
  );
}

function Mark({ option, isQuiz }: { option: MessagePollOption; isQuiz: boolean }) {
  const { l10n } = useL10n();
  if (option.isCorrect)
    return <AppIcon className={styles.mark} icon="checkCircleSolid" size={17} label={l10n("pollCorrect")} />;
  if (!option.isChosen) return null;
  return (
    <AppIcon
      className={styles.mark}
      icon={isQuiz ? "closeCircle" : "checkCircle"}
      size={17}
      label={l10n("pollChosen")}
    />
  );
}
