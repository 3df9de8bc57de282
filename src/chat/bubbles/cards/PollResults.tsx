import type { CSSProperties } from "react";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { formatNumber } from "../../../l10n/formats.ts";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { MessagePoll, MessagePollOption } from "../../../records/MessagePoll.ts";
import { EmojiText } from "./EmojiText.tsx";
import styles from "./PollContent.module.css";

/** How the answers share the votes, or at least what the user chose. */
export function PollResults({ poll }: { poll: MessagePoll }) {
  const { t } = useL10n();
  const { canSeeResults } = poll;
  return (
    <div className={styles.options}>
      {poll.options.map((option) => (
        <div
          key={option.id}
          className={styles.result}
          title={canSeeResults ? t("pollVoteCount", { value1: option.voterCount }) : undefined}
        >
          <span className={styles.percentage}>
            {canSeeResults && formatNumber(option.percentage / 100, { style: "percent" })}
          </span>
          <span className={styles.answer}>
            <EmojiText {...option.text} />
            <Mark option={option} isQuiz={poll.isQuiz} />
          </span>
          <span className={styles.bar} style={{ "--share": `${option.percentage}%` } as CSSProperties} />
        </div>
      ))}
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
