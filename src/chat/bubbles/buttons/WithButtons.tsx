import type { ReactNode } from "react";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { BubbleInteractions } from "../BubbleInteractions.ts";
import styles from "./buttons.module.css";
import { CommentRow } from "./CommentRow.tsx";
import { InlineKeyboard } from "./InlineKeyboard.tsx";
import { ShowMore } from "./ShowMore.tsx";

interface WithButtonsProps {
  message: ChatMessage;
  /** Only posts of a channel lead to their comments. */
  isChannel: boolean;
  interactions: BubbleInteractions;
  /** Only the beginning of the message is drawn. */
  showMore?: () => void;
  children: ReactNode;
}

/** Puts the way to the rest, a post's comments and a bot's buttons below a message of any kind. */
export function WithButtons({ message, isChannel, interactions, showMore, children }: WithButtonsProps) {
  const hasComments = isChannel && message.commentCount > 0;
  const hasButtons = message.buttonRows.length > 0;
  if (!hasComments && !hasButtons && !showMore) return children;
  return (
    <div className={styles.column}>
      {children}
      {showMore && <ShowMore onTap={showMore} />}
      {hasComments && <CommentRow message={message} onOpen={interactions.onOpenComments} />}
      {hasButtons && <InlineKeyboard message={message} interactions={interactions} />}
    </div>
  );
}
