import { type KeyboardEvent, memo, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import bubble from "../../chat/bubbles/frame/bubble.module.css";
import { compactViewCount } from "../../chat/bubbles/frame/compactViewCount.ts";
import { messageLabel } from "../../chat/screen/entries/messageLabel.ts";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { DateText } from "../../l10n/DateText.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import { usePeople } from "../../people/usePeople.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import text from "../../theme/text.module.css";
import { CommentPreview } from "./CommentPreview.tsx";
import { Post } from "./Post.ts";
import { PostActions } from "./PostActions.tsx";
import styles from "./PostCard.module.css";
import { PostContent } from "./PostContent.tsx";
import { PostText } from "./PostText.tsx";

interface PostCardProps {
  post: Post;
  /** Shows all of the text from the start. */
  isWhole?: boolean;
  /** Somebody wanted all of the text. */
  onUnfold?: (post: Post) => void;
  /** Shown below the post, the oldest first. */
  comments?: readonly ChatMessage[];
  /** Leads to the post with all of its comments; absent where they are. */
  onOpen?: (post: Post) => void;
  className?: string;
}

/**
 * A channel's post, outside its channel. It fills the width that it is given; `BubbleWidthContext` has to tell that
 * width, so that pictures have their size before they have loaded.
 */
export const PostCard = memo(function PostCard(props: PostCardProps) {
  const { post, isWhole = false, onUnfold, comments, onOpen } = props;
  const { chatId, messages } = post;
  const { l10n } = useL10n();
  const navigator = useNavigator();
  const [isUnfolded, setIsUnfolded] = useState(isWhole);
  const channel = usePeople(chatId, (people) => people.chat(chatId));
  const title = channel?.name || l10n("momentsUnknown");
  const first = messages[0]!;
  const worded = Post.worded(post);
  const views = Math.max(...messages.map(({ viewCount }) => viewCount));
  const openOriginal = () => void navigator.push("chat", { chatId, title, messageId: first.id });
  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    if (event.key !== "Enter" || event.target !== event.currentTarget || !onOpen) return;
    event.preventDefault();
    onOpen(post);
  };
  return (
    <article
      className={classNames(bubble.incoming, styles.card, props.className)}
      tabIndex={-1}
      aria-label={messageLabel(messages, { chatTitle: title, isRead: true })}
      onKeyDown={onKeyDown}
    >
      <header className={styles.head}>
        <Pressable className={styles.channel} label={title} onTap={openOriginal}>
          <PhotoAvatar title={title} photo={channel?.photo} size={40} />
          <span className={text.lines}>
            <span dir="auto" className={classNames(text.bodyLarge, text.oneLine, styles.name)}>
              {title}
            </span>
            <span className={classNames(text.footnote, styles.meta)}>
              <time>{DateText.separatorLabel(first.date)}</time>
              {views > 0 && (
                <>
                  <AppIcon icon="eye" size={13} />
                  {compactViewCount(views)}
                </>
              )}
            </span>
          </span>
        </Pressable>
      </header>
      <PostText
        message={worded}
        isUnfolded={isUnfolded}
        onUnfold={() => {
          setIsUnfolded(true);
          onUnfold?.(post);
        }}
      />
      <PostContent post={post} />
      <PostActions post={post} onOpen={onOpen} onOpenOriginal={openOriginal} />
      {comments && comments.length > 0 && (
        <CommentPreview comments={comments} onOpen={onOpen && (() => onOpen(post))} />
      )}
    </article>
  );
});
