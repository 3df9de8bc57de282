import type { ReactNode } from "react";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import { ReplyQuote } from "../blocks/ReplyQuote.tsx";
import type { ContentProps } from "../ContentProps.ts";
import styles from "./ReplyAbove.module.css";

interface ReplyAboveProps extends ContentProps {
  children: ReactNode;
}

/** Puts the message that is answered above a content that has no place for it. */
export function ReplyAbove({ message, interactions, children }: ReplyAboveProps) {
  if (!ChatMessage.isReply(message)) return children;
  return (
    <div className={styles.column}>
      <ReplyQuote message={message} interactions={interactions} />
      {children}
    </div>
  );
}
