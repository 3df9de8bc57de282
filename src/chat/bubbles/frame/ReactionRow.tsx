/*
 * Draws the reactions of a message as chips that can be pressed. `ReactionRow` puts them in a line
 * with something beside them, while `ReactionChips` can stand alone, as below a picture. A tap
 * toggles a reaction, and a long press or secondary tap shows who reacted. The chips stop pointer
 * and context menu events from bubbling up to the gestures of the bubble around them.
 */
import type { ReactNode, SyntheticEvent } from "react";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { useNoticed } from "../../../components/pressable/useNoticed.ts";
import { useFirstOrder } from "../../../components/rows/useFirstOrder.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { MessageReaction } from "../../../records/MessageReaction.ts";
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

/**
 * An id of 0n is falsy, so a plain emoji is its own key. Custom ones go by id, which keeps two
 * apart that share the same `emoji`.
 */
const keyOf = ({ customEmojiId, emoji }: MessageReaction) => customEmojiId || emoji;

export function ReactionChips({ message, interactions }: ReactionChipsProps) {
  // The same key serves the ordering and React, so a chip keeps its state when its count changes.
  const reactions = useFirstOrder(message.reactions, keyOf);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only keeps events to itself
    <div className={styles.chips} data-aside onPointerDown={keep} onContextMenu={keep}>
      {reactions.map((reaction, place) => (
        <Chip key={keyOf(reaction)} {...{ reaction, place, message, interactions }} />
      ))}
    </div>
  );
}

/**
 * `place` is the index among the chips: when the first of three goes, the others move from 1 and 2
 * to 0 and 1, and `useNoticed` hears of it. Until it answers true, pointer events pass the chip
 * by. A paid reaction still shows its count but is disabled.
 */
function Chip(props: ReactionChipsProps & { reaction: MessageReaction; place: number }) {
  const { reaction, place, message, interactions } = props;
  // One that goes brings the next ones under the hand that is on its way to it.
  const isNoticed = useNoticed(place, true);
  const showUsers = () => interactions.onShowReactionUsers(message, reaction);
  return (
    <Pressable
      className={styles.chip}
      style={{ pointerEvents: isNoticed ? undefined : "none" }}
      disabled={reaction.isPaid}
      aria-pressed={reaction.isChosen}
      onTap={() => interactions.onToggleReaction(message, reaction)}
      onLongPress={showUsers}
      onSecondaryTap={showUsers}
    >
      {reaction.customEmojiId !== 0n ? (
        <CustomEmojiInText className={styles.custom} id={reaction.customEmojiId} emoji={reaction.emoji} />
      ) : (
        <span className={styles.emoji}>{reaction.emoji}</span>
      )}
      {reaction.count}
    </Pressable>
  );
}
