import type { ReactNode, SyntheticEvent } from "react";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { CustomEmojiInText } from "../../../stickers/emoji/CustomEmojiInText.tsx";
import type { BubbleInteractions } from "../BubbleInteractions.ts";
import styles from "./ReactionRow.module.css";

interface ReactionChipsProps {
  message: ChatMessage;
  interactions: BubbleInteractions;
}

interface ReactionRowProps extends ReactionChipsProps {
  /** Stands beside the last line of chips. */
  children?: ReactNode;
}

/** The reactions inside a bubble. */
export function ReactionRow({ children, ...chips }: ReactionRowProps) {
  return (
    <div className={styles.row}>
      <ReactionChips {...chips} />
      {children}
    </div>
  );
}

// The bubble around them has a long press of its own.
const keep = (event: SyntheticEvent) => event.stopPropagation();

export function ReactionChips({ message, interactions }: ReactionChipsProps) {
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps events to itself
    <div className={styles.chips} data-aside onPointerDown={keep} onContextMenu={keep}>
      {message.reactions.map((reaction) => (
        <Pressable
          key={reaction.customEmojiId || reaction.emoji}
          className={styles.chip}
          disabled={reaction.isPaid}
          aria-pressed={reaction.isChosen}
          onTap={() => interactions.onToggleReaction(message, reaction)}
          onLongPress={() => interactions.onShowReactionUsers(message, reaction)}
          onSecondaryTap={() => interactions.onShowReactionUsers(message, reaction)}
        >
          {reaction.customEmojiId !== 0n ? (
            <CustomEmojiInText className={styles.custom} id={reaction.customEmojiId} emoji={reaction.emoji} />
          ) : (
            <span className={styles.emoji}>{reaction.emoji}</span>
          )}
          {reaction.count}
        </Pressable>
      ))}
    </div>
  );
}
