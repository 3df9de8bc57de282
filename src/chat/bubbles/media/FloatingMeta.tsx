import type { ReactNode } from "react";
import { classNames } from "../../../base/classNames.ts";
import { useTheme } from "../../../theme/useTheme.ts";
import type { ContentProps } from "../ContentProps.ts";
import { MetaRow } from "../frame/MetaRow.tsx";
import { ReactionChips } from "../frame/ReactionRow.tsx";
import styles from "./FloatingMeta.module.css";

interface FloatingMetaProps extends ContentProps {
  /** A dark ground of its own, for what has none that the time can be read on. */
  isPill?: boolean;
  children: ReactNode;
}

/** Lays the time and the reactions over a sticker or a card. */
export function FloatingMeta({ isPill = false, children, ...props }: FloatingMetaProps) {
  const { message, isOutgoing, interactions } = props;
  const showMeta = useTheme((theme) => theme.showMessageMetaIndicators);
  const hasReactions = message.reactions.length > 0;
  if (!showMeta && !hasReactions) return children;
  return (
    <div className={classNames(styles.layers, hasReactions && styles.withReactions)}>
      {children}
      {hasReactions && (
        <div className={styles.reactions}>
          <ReactionChips message={message} interactions={interactions} />
        </div>
      )}
      {showMeta && (
        <MetaRow
          {...props}
          className={classNames(styles.meta, isPill ? styles.pill : !isOutgoing && styles.plain)}
        />
      )}
    </div>
  );
}
