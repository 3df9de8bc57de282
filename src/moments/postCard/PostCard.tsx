import { memo, useMemo, useState } from "react";
import { useBubbleWidth } from "../../chat/bubbles/BubbleWidth.ts";
import { compactViewCount } from "../../chat/bubbles/frame/compactViewCount.ts";
import { forwardToChosenChat } from "../../chat/forwardToChosenChat.ts";
import { PostActions } from "../../chat/post/PostActions.tsx";
import { PostBody } from "../../chat/post/PostBody.tsx";
import { PostFrame } from "../../chat/post/PostFrame.tsx";
import { messageLabel } from "../../chat/screen/entries/messageLabel.ts";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useModels } from "../../models/useModels.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import { usePeople } from "../../people/usePeople.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { CommentPreview } from "./CommentPreview.tsx";
import { LikesLine } from "./LikesLine.tsx";
import { likesText } from "./likesText.ts";
import { Post } from "./Post.ts";
import styles from "./PostCard.module.css";
import { postInteractions } from "./postInteractions.ts";
import { useLike } from "./useLike.ts";

interface PostCardProps {
  post: Post;
  /** Shows all of the text from the start. */
  isWhole?: boolean;
  /** Somebody wanted all of the text. */
  onUnfold?: (post: Post) => void;
  /** How many comments are shown below the post, as soon as they are known. */
  shownComments?: number;
  comments?: readonly ChatMessage[];
  /** Leads to the post with all of its comments; absent where they are. */
  onOpen?: (post: Post) => void;
  className?: string;
}

/**
 * A channel's post, outside its channel. `BubbleWidthContext` has to tell the room within it (`postWidth`), so that
 * pictures have their size before they have loaded.
 */
export const PostCard = memo(function PostCard(props: PostCardProps) {
  const { post, isWhole = false, onUnfold, shownComments = 0, comments, onOpen } = props;
  const { chatId, messages } = post;
  const { l10n } = useL10n();
  const account = useAccount();
  const models = useModels();
  const navigator = useNavigator();
  const width = useBubbleWidth();
  const [isUnfolded, setIsUnfolded] = useState(isWhole);
  const channel = usePeople(chatId, (people) => people.chat(chatId));
  const interactions = useMemo(
    () => postInteractions(post, account, models, navigator),
    [post, account, models, navigator],
  );
  const discussed = Post.discussed(post);
  const like = useLike(chatId, discussed);
  const likes = likesText(discussed, like, account.people);
  const name = channel?.name || l10n("momentsUnknown");
  const [first] = messages as [ChatMessage];
  const open = onOpen && (() => onOpen(post));
  const openOriginal = () => void navigator.push("chat", { chatId, title: name, messageId: first.id });
  const forward = () =>
    void forwardToChosenChat(account, navigator, { chatId, messageIds: messages.map(({ id }) => id) });
  return (
    <PostFrame
      name={name}
      photo={channel?.photo}
      className={props.className}
      message={first}
      label={messageLabel(messages, { chatTitle: name, isRead: true })}
      aside={<Views messages={messages} />}
      onOpenAuthor={openOriginal}
      onOpen={open}
    >
      <PostBody
        messages={messages}
        width={width}
        interactions={interactions}
        isUnfolded={isUnfolded}
        onUnfold={() => {
          setIsUnfolded(true);
          onUnfold?.(post);
        }}
        unfoldLabel="momentsMore"
      />
      {likes !== "" && <LikesLine reactions={discussed.reactions}>{likes}</LikesLine>}
      <PostActions
        className={styles.actions}
        isLiked={like.isLiked}
        likeCount={like.count}
        commentCount={discussed.commentCount}
        showsCommentCount
        onLike={like.canLike ? like.toggle : undefined}
        onComment={discussed.hasCommentThread ? open : undefined}
        onForward={forward}
        onOpenOriginal={openOriginal}
      />
      {shownComments > 0 && comments?.length !== 0 && (
        <CommentPreview count={shownComments} comments={comments} onOpen={open} />
      )}
    </PostFrame>
  );
});

function Views({ messages }: Pick<Post, "messages">) {
  const count = Math.max(...messages.map(({ viewCount }) => viewCount));
  if (count === 0) return null;
  return (
    <span className={styles.views}>
      <AppIcon icon="eye" size={13} />
      {compactViewCount(count)}
    </span>
  );
}
