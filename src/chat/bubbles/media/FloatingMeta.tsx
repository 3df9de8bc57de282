import type { ReactNode } from "react";
import { classNames } from "../../../base/classNames.ts";
import { useTheme } from "../../../theme/useTheme.ts";
import type { ContentProps } from "../ContentProps.ts";
import { MetaRow } from "../frame/MetaRow.tsx";
import { ReactionChips } from "../frame/ReactionRow.tsx";
import styles from "./FloatingMeta.module.css";
import media from "./media.module.css";

interface FloatingMetaProps extends ContentProps {
  /** A dark ground of its own, for what has none that the time can be read on. */
  isPill?: boolean;
  children: ReactNode;
}

/** Lays the time over a sticker or a card, and puts the reactions below it. */
export function FloatingMeta({ isPill = false, children, ...props }: FloatingMetaProps) {
  const { message, isOutgoing, interactions } = props;
  const showMeta = useTheme((theme) => theme.showMessageMetaIndicators);
  const look = isPill ? media.pill : !isOutgoing && styles.plain;
  return (
    <div className={styles.column}>
      <div className={styles.layers}>
        {children}
        {showMeta && <MetaRow {...props} className={classNames(styles.meta, look)} />}
      </div>
      {message.reactions.length > 0 && (
        <div className={styles.reactions}>
          <ReactionChips message={message} interactions={interactions} />
        </div>
      )}
    </div>
  );
}
