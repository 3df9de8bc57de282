import type { ReactNode } from "react";
import { ReactionChips } from "../frame/ReactionRow.tsx";
import type { AlbumContentProps } from "./AlbumContent.tsx";
import styles from "./AlbumReactions.module.css";

interface AlbumReactionsProps extends Pick<AlbumContentProps, "messages" | "interactions"> {
  /** Stands beside the last line of chips. */
  children?: ReactNode;
}

/** Telegram keeps them with one message of an album, or with several. */
export function AlbumReactions({ messages, interactions, children }: AlbumReactionsProps) {
  const carriers = messages.filter(({ reactions }) => reactions.length > 0);
  if (carriers.length === 0) return children;
  return (
    <div className={styles.row}>
      {carriers.map((message) => (
        <ReactionChips key={message.id} message={message} interactions={interactions} />
      ))}
      {children}
    </div>
  );
}
