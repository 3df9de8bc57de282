/*
 * Draws one comment with its author, its content and a foot of actions, where an album sent as
 * several messages appears as a single comment. The caller passes the first message; its
 * companions are gathered from the feed's model, and likes are read through the feed. Taps go out
 * through the shared interactions object, so the only state kept here is whether a long text is
 * unfolded.
 */
import { useRef, useState } from "react";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { albumMenuMessage } from "../../chat/bubbles/album/albumMessages.ts";
import { PostBody } from "../../chat/post/PostBody.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { DateText } from "../../l10n/DateText.ts";
import { listed } from "../../l10n/listed.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import text from "../../theme/text.module.css";
import styles from "./CommentView.module.css";
import { useAuthor } from "./PostView.tsx";
import type { TopicFeed } from "./TopicFeed.ts";
import type { FeedInteractions } from "./useFeedInteractions.ts";

interface CommentViewProps {
  feed: TopicFeed;
  /** The first one when several were sent together. */
  message: ChatMessage;
  /** Of the room for what it says. */
  width: number;
  interactions: FeedInteractions;
}

/**
 * The passed message stands for the whole album: date, sending state, reply and likes are taken
 * from it alone, while the body and the menu get all gathered messages.
 */
export function CommentView({ feed, message, width, interactions }: CommentViewProps) {
  const { l10n, t } = useL10n();
  // Hooks cannot be skipped, so a message without a sender is looked up under 0.
  const { name, photo } = useAuthor(message.senderId ?? 0);
  const { mediaAlbumId: album } = message;
  // An album id of 0n marks a message that stands alone; filtering by it would gather all other
  // single messages too. For a real album only messages loaded in the model are found. Both
  // branches build a new array, which shallowEqual keeps from counting as a change while the
  // messages are the same.
  const messages = useSelector(
    feed.model,
    (model) =>
      album === 0n ? [message] : model.messages.filter(({ mediaAlbumId }) => mediaAlbumId === album),
    shallowEqual,
  );
  // The selectors take nothing from their argument and listen to the feed, so a change of likes
  // shows up here when the feed notifies.
  const isLiked = useSelector(feed, () => feed.likes.isLiked(message));
  const likeCount = useSelector(feed, () => feed.likes.count(message));
  // The menu is placed by the rectangle of the whole comment, measured at the tap because
  // scrolling moves it.
  const comment = useRef<HTMLElement>(null);
  // Goes one way only: nothing here folds the text again, but a comment that is mounted anew
  // starts folded.
  const [isUnfolded, setUnfolded] = useState(false);
  // Reply and like need a message that was sent. The menu button stands outside this condition and
  // stays for a failed or pending one.
  const isSent = !message.isSending && !message.isFailed;
  // A like count of 0 is left out beside the heart but still passed to the button's label.
  return (
    <article
      ref={comment}
      className={styles.comment}
      aria-label={listed(name, DateText.separatorLabel(message.date))}
    >
      <Pressable
        className={styles.avatar}
        label={name}
        onTap={() => interactions.onOpenSenderProfile(message)}
      >
        <PhotoAvatar title={name} photo={photo} size={36} />
      </Pressable>
      <div className={styles.content}>
        <span dir="auto" className={`${text.footnote} ${text.oneLine} ${styles.name}`}>
          {name}
        </span>
        <PostBody
          messages={messages}
          width={width}
          interactions={interactions}
          isUnfolded={isUnfolded}
          onUnfold={() => setUnfolded(true)}
          unfoldLabel="topicChatExpand"
        />
        <div className={`${text.caption} ${styles.foot}`}>
          <time>{DateText.separatorLabel(message.date)}</time>
          {message.isSending && <AppIcon icon="clock" size={12} label={l10n("messageStateSending")} />}
          {message.isFailed && <span className={styles.failed}>{l10n("messageStateFailed")}</span>}
          {isSent && (
            <>
              <Pressable
                className={styles.action}
                label={t("momentsReplyToUser", { value1: name })}
                onTap={() => interactions.onComment(message)}
              >
                <AppIcon icon="reply" size={16} />
              </Pressable>
              <Pressable
                className={styles.action}
                label={t("momentsLikedByCount", { value1: likeCount })}
                aria-pressed={isLiked}
                onTap={() => interactions.onLike(message)}
              >
                <AppIcon icon={isLiked ? "heartSolid" : "heart"} size={16} />
                {likeCount > 0 && likeCount}
              </Pressable>
            </>
          )}
          <Pressable
            className={styles.action}
            label={l10n("momentsMore")}
            onTap={() =>
              interactions.onShowActions?.(
                albumMenuMessage(messages),
                comment.current!.getBoundingClientRect(),
                "normal",
              )
            }
          >
            <AppIcon icon="more" size={16} />
          </Pressable>
        </div>
      </div>
    </article>
  );
}
