import { memo } from "react";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { albumMenuMessage } from "../../chat/bubbles/album/albumMessages.ts";
import { ReplyQuote } from "../../chat/bubbles/blocks/ReplyQuote.tsx";
import bubble from "../../chat/bubbles/frame/bubble.module.css";
import { PostActions } from "../../chat/post/PostActions.tsx";
import { PostBody } from "../../chat/post/PostBody.tsx";
import { PostFrame } from "../../chat/post/PostFrame.tsx";
import { messageLabel } from "../../chat/screen/entries/messageLabel.ts";
import { Button } from "../../components/controls/Button.tsx";
import { formatNumber } from "../../l10n/formats.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import { usePeople } from "../../people/usePeople.ts";
import { ChatMessage } from "../../records/ChatMessage.ts";
import text from "../../theme/text.module.css";
import type { TopicPost } from "./PostList.ts";
import styles from "./PostView.module.css";
import type { TopicFeed } from "./TopicFeed.ts";
import type { FeedInteractions } from "./useFeedInteractions.ts";

interface PostViewProps {
  feed: TopicFeed;
  post: TopicPost;
  /** Of the room within the post. */
  width: number;
  interactions: FeedInteractions;
  /** Without it the post is shown by itself, with its whole text. */
  onShowComments?: (post: TopicPost) => void;
  className?: string;
}

/** One post of a forum. It follows its own messages, and is drawn anew only for those. */
export const PostView = memo(function PostView(props: PostViewProps) {
  const { feed, post, width, interactions, onShowComments } = props;
  const { l10n, t } = useL10n();
  const { model, likes } = feed;
  const messages = useSelector(
    model,
    () => post.messageIds.flatMap((id) => model.message(id) ?? []),
    shallowEqual,
  );
  const state = useSelector(
    feed,
    () => {
      const message = model.message(post.messageIds[0]!);
      return {
        isUnfolded: !onShowComments || feed.isUnfolded(post),
        commentCount: feed.commentsOf(post).length,
        isLiked: message !== undefined && likes.isLiked(message),
        likeCount: message ? likes.count(message) : 0,
      };
    },
    shallowEqual,
  );
  const [message] = messages;
  const author = useAuthor(message?.senderId ?? 0);
  if (!message) return null;
  const { isUnfolded, commentCount, isLiked, likeCount } = state;
  const menuMessage = albumMenuMessage(messages);
  const source = messages.length === 1 && message.video ? "video" : "normal";
  const isSent = !message.isSending && !message.isFailed;
  return (
    <PostFrame
      {...author}
      className={props.className}
      message={message}
      label={messageLabel(messages, { chatTitle: author.name, isRead: false })}
      aside={feed.topicId === undefined && <TopicName feed={feed} topicId={message.topicId} />}
      onOpenAuthor={() => interactions.onOpenSenderProfile(message)}
      onShowActions={(rect) => interactions.onShowActions?.(menuMessage, rect, source)}
      onOpen={onShowComments && (() => onShowComments(post))}
    >
      {ChatMessage.isReply(message) && (
        <div className={`${bubble.incoming} ${styles.quote}`}>
          <ReplyQuote message={message} interactions={interactions} />
        </div>
      )}
      <PostBody
        messages={messages}
        width={width}
        interactions={interactions}
        isUnfolded={isUnfolded}
        onUnfold={() => feed.unfold(post)}
        unfoldLabel="topicChatExpand"
      />
      {ChatMessage.canRetry(message) && (
        <Button className={styles.retry} onTap={() => interactions.onRetry(message)}>
          {l10n("commonTryAgain")}
        </Button>
      )}
      {isSent && (
        <footer className={styles.foot}>
          <span className={`${text.footnote} ${styles.summary}`}>
            {likeCount + commentCount > 0 &&
              t("topicChatLikeCommentSummary", {
                value1: formatNumber(likeCount),
                value2: formatNumber(commentCount),
              })}
          </span>
          <PostActions
            isLiked={isLiked}
            likeCount={likeCount}
            commentCount={commentCount}
            onLike={() => interactions.onLike(message)}
            onComment={() => (onShowComments ? onShowComments(post) : interactions.onComment(message))}
            onForward={() => interactions.onForward(message)}
          />
        </footer>
      )}
    </PostFrame>
  );
});

/** Whoever posts, as they are called now. */
export function useAuthor(senderId: number) {
  const { l10n } = useL10n();
  const name = usePeople(senderId, (people) => people.party(senderId)?.name);
  const photo = usePeople(senderId, (people) => people.party(senderId)?.photo);
  return { name: name || l10n("topicChatUsers"), photo };
}

function TopicName({ feed, topicId = 0 }: { feed: TopicFeed; topicId?: number }) {
  const topics = useAccount().topics.of(feed.model.chatId);
  const name = useSelector(topics, () => topics.find(topicId)?.name);
  if (!name) return null;
  return (
    <span dir="auto" className={`${text.oneLine} ${styles.topic}`}>
      {name}
    </span>
  );
}
