import { type ReactNode, useEffectEvent, useLayoutEffect, useState } from "react";
import { flushSync } from "react-dom";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { ChatNewMessagesBanner } from "../screen/overlays/ChatNewMessagesBanner.tsx";
import styles from "./useWaitingComments.module.css";

interface CommentPlaces {
  /** Not from another device of the user's. */
  wasSentHere(comment: ChatMessage): boolean;
  /** Scrolls to the newest one. */
  showNewest(): void;
  isNewestLast?: boolean;
}

interface ShownComments {
  readonly shown: readonly ChatMessage[];
  /** Leads to the others; to be drawn above the comments, where it takes no room. */
  readonly banner: ReactNode;
}

/**
 * Comments don't stand in the order in which they come: a new one would push away what is read. So those of others wait
 * until the reader wants to see them, or says something.
 */
export function useWaitingComments(
  comments: readonly ChatMessage[],
  { wasSentHere, showNewest, isNewestLast = false }: CommentPlaces,
): ShownComments {
  const [shownTo, setShownTo] = useState(0);
  const newest = comments.at(-1);
  const showsAll = shownTo === 0 || (newest !== undefined && wasSentHere(newest));
  const end = showsAll ? (newest?.id ?? 0) : shownTo;
  if (end !== shownTo) setShownTo(end);
  const shown = comments.filter(({ id }) => id <= end);
  const count = comments.length - shown.length;
  const show = () => {
    flushSync(() => setShownTo(newest!.id));
    showNewest();
  };
  const ownId = newest?.isSending ? newest.id : undefined;
  const showOwn = useEffectEvent(showNewest);
  useLayoutEffect(() => {
    if (ownId !== undefined) showOwn();
  }, [ownId]);
  const banner = (
    <div className={styles.banner} role="status">
      {count > 0 && <ChatNewMessagesBanner count={count} leadsDown={isNewestLast} onTap={show} />}
    </div>
  );
  return { shown, banner };
}
