import type { ReactNode } from "react";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import type { BubbleInteractions } from "../BubbleInteractions.ts";
import styles from "./buttons.module.css";
import { CommentRow } from "./CommentRow.tsx";
import { InlineKeyboard } from "./InlineKeyboard.tsx";

interface WithButtonsProps {
  message: ChatMessage;
  /** Only posts of a channel lead to their comments. */
  isChannel: boolean;
  interactions: BubbleInteractions;
  children: ReactNode;
}

/** Puts a post's comments and a bot's buttons below a message of any kind. */
export function WithButtons({ message, isChannel, interactions, children }: WithButtonsProps) {
  const hasComments = isChannel && message.commentCount > 0;
  const hasButtons = message.buttonRows.length > 0;
  if (!hasComments && !hasButtons) return children;
  return (
    <div className={styles.column}>
      {children}
      {hasComments && <CommentRow message={message} onOpen={interactions.onOpenComments} />}
      {hasButtons && <InlineKeyboard message={message} interactions={interactions} />}
    </div>
  );
}
