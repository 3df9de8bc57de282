import type { ReactNode } from "react";
import { classNames } from "../../../base/classNames.ts";
import { useTheme } from "../../../theme/useTheme.ts";
import type { ContentProps } from "../ContentProps.ts";
import { MetaRow } from "../frame/MetaRow.tsx";
import { ReactionRow } from "../frame/ReactionRow.tsx";
import { OriginAbove } from "../media/OriginAbove.tsx";
import styles from "./CardBubble.module.css";

interface CardBubbleProps extends ContentProps {
  className?: string;
  /** A last word of the card, beside the time. */
  foot?: string;
  children: ReactNode;
}

/** A card in the colours of its side. Reactions and time stand below what it holds, never over it. */
export function CardBubble({ className, foot, children, ...props }: CardBubbleProps) {
  const { message, interactions } = props;
  const showMeta = useTheme((theme) => theme.showMessageMetaIndicators);
  const hasReactions = message.reactions.length > 0;
  const meta = showMeta && <MetaRow {...props} className={styles.meta} />;
  return (
    <OriginAbove {...props}>
      <div className={classNames(styles.bubble, className)}>
        {children}
        <div className={styles.end}>
          {foot}
          {!hasReactions && meta}
        </div>
        {hasReactions && (
          <ReactionRow message={message} interactions={interactions}>
            {meta}
          </ReactionRow>
        )}
      </div>
    </OriginAbove>
  );
}
