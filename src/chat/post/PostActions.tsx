import type { ReactNode } from "react";
import { classNames } from "../../base/classNames.ts";
import { AppIcon, type AppIconName } from "../../components/icons/AppIcon.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import { compactViewCount } from "../bubbles/frame/compactViewCount.ts";
import styles from "./PostActions.module.css";

interface PostActionsProps {
  isLiked: boolean;
  likeCount: number;
  commentCount: number;
  /** Absent where nobody can like. */
  onLike?: () => void;
  onComment?: () => void;
  onForward?: () => void;
  /** Leads to where it was posted. */
  onOpenOriginal?: () => void;
  /** Shows the number of comments, where nothing else tells it. */
  showsCommentCount?: boolean;
  className?: string;
}

/** What can be done with a post: like, comment, forward. */
export function PostActions(props: PostActionsProps) {
  const { isLiked, likeCount, commentCount, onLike, onComment, onForward, onOpenOriginal } = props;
  const { l10n, t } = useL10n();
  return (
    <div className={classNames(styles.row, props.className)}>
      {onLike && (
        <Action
          icon={isLiked ? "heartSolid" : "heart"}
          label={t("momentsLikedByCount", { value1: likeCount })}
          isPressed={isLiked}
          onTap={onLike}
        />
      )}
      {onComment && (
        <Action icon="comment" label={t("momentsCommentCount", { value1: commentCount })} onTap={onComment}>
          {props.showsCommentCount && commentCount > 0 && compactViewCount(commentCount)}
        </Action>
      )}
      {onForward && <Action icon="forward" label={l10n("messageActionForward")} onTap={onForward} />}
      {onOpenOriginal && (
        <Action icon="openOutside" label={l10n("momentsOpenOriginalMessage")} onTap={onOpenOriginal} />
      )}
    </div>
  );
}

interface ActionProps {
  icon: AppIconName;
  label: string;
  isPressed?: boolean;
  onTap: () => void;
  children?: ReactNode;
}

function Action({ icon, label, isPressed, onTap, children }: ActionProps) {
  return (
    <Pressable
      className={classNames(styles.action, text.footnote)}
      aria-pressed={isPressed}
      label={label}
      tooltip={label}
      onTap={onTap}
    >
      <AppIcon icon={icon} size={20} />
      {children}
    </Pressable>
  );
}
