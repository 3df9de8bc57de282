import type { ReactNode } from "react";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import { ForwardHeader } from "../blocks/ForwardHeader.tsx";
import { ReplyQuote } from "../blocks/ReplyQuote.tsx";
import type { ContentProps } from "../ContentProps.ts";
import styles from "./OriginAbove.module.css";

interface OriginAboveProps extends ContentProps {
  children: ReactNode;
}

/** Puts where a message came from, and what it answers, above a content that has no room for them. */
export function OriginAbove({ message, interactions, children }: OriginAboveProps) {
  const { forwardSenderName } = message;
  const isReply = ChatMessage.isReply(message);
  if (!forwardSenderName && !isReply) return children;
  return (
    <div className={styles.column}>
      {forwardSenderName && (
        <div className={styles.source}>
          <ForwardHeader name={forwardSenderName} />
        </div>
      )}
      {isReply && <ReplyQuote message={message} interactions={interactions} />}
      {children}
    </div>
  );
}
