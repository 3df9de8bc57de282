import { useState } from "react";
import { ProgressRing } from "../../../components/controls/ProgressRing.tsx";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import type { MessagePoll } from "../../../records/MessagePoll.ts";
import { EmojiText } from "./EmojiText.tsx";
import styles from "./PollContent.module.css";

interface PollOptionsProps {
  poll: MessagePoll;
  /** The options whose vote is on its way. */
  voting?: readonly number[];
  onVote: (optionIds: readonly number[]) => void;
}

/** The answers of a poll that the user hasn't given one to. A single one is sent with the tap. */
export function PollOptions({ poll, voting, onVote }: PollOptionsProps) {
  const { l10n } = useL10n();
  const [marked, setMarked] = useState<readonly number[]>([]);
  const { allowsSeveral, canVote } = poll;
  const press = (id: number) => {
    if (!allowsSeveral) onVote([id]);
    else setMarked((ids) => (ids.includes(id) ? ids.filter((other) => other !== id) : [...ids, id]));
  };
  return (
    <>
      {/* biome-ignore lint/a11y/useSemanticElements: a fieldset has a look of its own */}
      <div role="group" aria-label={poll.question.text} className={styles.options}>
        {poll.options.map(({ id, text }) => {
          const isMarked = marked.includes(id);
          return (
            <Pressable
              key={id}
              className={styles.option}
              {...(allowsSeveral && { role: "checkbox", "aria-checked": isMarked })}
              aria-busy={voting?.includes(id)}
              disabled={!canVote}
              onTap={() => press(id)}
            >
              {voting?.includes(id) ? (
                <ProgressRing size={20} color="currentColor" />
              ) : (
                <AppIcon icon={iconOf(allowsSeveral, isMarked)} size={22} />
              )}
              <EmojiText {...text} />
            </Pressable>
          );
        })}
      </div>
      {allowsSeveral && canVote && (
        <Pressable
          className={styles.button}
          disabled={marked.length === 0}
          aria-busy={voting !== undefined}
          onTap={() => onVote(marked)}
        >
          {l10n("pollVote")}
        </Pressable>
      )}
    </>
  );
}

function iconOf(allowsSeveral: boolean, isMarked: boolean) {
  if (!allowsSeveral) return "emptyCircle";
  return isMarked ? "checkboxChecked" : "checkbox";
}
