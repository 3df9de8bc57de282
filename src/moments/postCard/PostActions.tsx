import { classNames } from "../../base/classNames.ts";
import { compactViewCount } from "../../chat/bubbles/frame/compactViewCount.ts";
import { forwardToChosenChat } from "../../chat/forwardToChosenChat.ts";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import { CustomEmoji } from "../../stickers/emoji/CustomEmoji.tsx";
import text from "../../theme/text.module.css";
import { likesText } from "./likesText.ts";
import { Post } from "./Post.ts";
import styles from "./PostActions.module.css";
import { useLike } from "./useLike.ts";

interface PostActionsProps {
  post: Post;
  onOpen?: (post: Post) => void;
  onOpenOriginal: () => void;
}

const mostKinds = 3;

/** What readers think of a post, and what the user can do with it. */
export function PostActions({ post, onOpen, onOpenOriginal }: PostActionsProps) {
  const { chatId, messages } = post;
  const { l10n, t } = useL10n();
  const { td, people } = useAccount();
  const navigator = useNavigator();
  const discussed = Post.discussed(post);
  const like = useLike(chatId, discussed);
  const likes = likesText(discussed, like, people);
  const forward = () =>
    void forwardToChosenChat(td, navigator, { chatId, messageIds: messages.map(({ id }) => id) });
  return (
    <>
      {likes !== "" && (
        <div className={classNames(text.footnote, styles.likes)}>
          <span className={styles.kinds} aria-hidden>
            {discussed.reactions
              .slice(0, mostKinds)
              .map(({ emoji, customEmojiId }) =>
                customEmojiId === 0n ? (
                  <span key={emoji}>{emoji}</span>
                ) : (
                  <CustomEmoji
                    key={`${customEmojiId}`}
                    className={styles.custom}
                    id={customEmojiId}
                    emoji={emoji}
                  />
                ),
              )}
          </span>
          <span dir="auto" className={text.oneLine}>
            {likes}
          </span>
        </div>
      )}
      <div className={styles.actions}>
        {like.canLike && (
          <Pressable
            className={styles.action}
            label={l10n("momentsLiked")}
            aria-pressed={like.isLiked}
            onTap={like.toggle}
          >
            <AppIcon icon={like.isLiked ? "heartSolid" : "heart"} size={22} />
          </Pressable>
        )}
        {onOpen && discussed.hasCommentThread && (
          <Pressable
            className={styles.action}
            label={t("momentsCommentCount", { value1: discussed.commentCount })}
            onTap={() => onOpen(post)}
          >
            <AppIcon icon="comment" size={22} />
            {discussed.commentCount > 0 && compactViewCount(discussed.commentCount)}
          </Pressable>
        )}
        <IconButton icon="forward" label={l10n("messageActionForward")} onTap={forward} />
        <IconButton
          className={styles.last}
          icon="openOutside"
          label={l10n("momentsOpenOriginalMessage")}
          onTap={onOpenOriginal}
        />
      </div>
    </>
  );
}
