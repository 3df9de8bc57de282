import { classNames } from "../../base/classNames.ts";
import { AppIcon, type AppIconName } from "../../components/icons/AppIcon.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import text from "../../theme/text.module.css";
import styles from "./PostActions.module.css";

interface PostActionsProps {
  isLiked: boolean;
  likeCount: number;
  commentCount: number;
  /** Absent where nobody can like. */
  onLike?: () => void;
  onComment?: () => void;
  onForward?: () => void;
}

/** What can be done with a post: like, comment, forward. */
export function PostActions(props: PostActionsProps) {
  const { isLiked, likeCount, commentCount, onLike, onComment, onForward } = props;
  const { l10n, t } = useL10n();
  return (
    <div className={styles.row}>
      {onLike && (
        <Action
          icon={isLiked ? "heartSolid" : "heart"}
          label={t("momentsLikedByCount", { value1: likeCount })}
          isPressed={isLiked}
          onTap={onLike}
        />
      )}
      {onComment && (
        <Action icon="comment" label={t("momentsCommentCount", { value1: commentCount })} onTap={onComment} />
      )}
      {onForward && <Action icon="forward" label={l10n("messageActionForward")} onTap={onForward} />}
    </div>
  );
}

interface ActionProps {
  icon: AppIconName;
  label: string;
  isPressed?: boolean;
  onTap: () => void;
}

function Action({ icon, label, isPressed, onTap }: ActionProps) {
  return (
    <Pressable
      className={classNames(styles.action, text.footnote)}
      aria-pressed={isPressed}
      label={label}
      tooltip={label}
      onTap={onTap}
    >
      <AppIcon icon={icon} size={20} />
    </Pressable>
  );
}
