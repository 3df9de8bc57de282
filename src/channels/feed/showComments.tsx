import { type Ref, useRef, useState } from "react";
import { useLength } from "../../base/useLength.ts";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { useWaitingComments } from "../../chat/replies/useWaitingComments.tsx";
import { UnseenVoice } from "../../chat/screen/overlays/UnseenVoice.tsx";
import { VoiceScope } from "../../chat/screen/VoiceScope.tsx";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { SheetHandle } from "../../components/overlay/SheetHandle.tsx";
import { showAdaptiveSheet } from "../../components/overlay/showAdaptiveSheet.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import text from "../../theme/text.module.css";
import { CommentView } from "./CommentView.tsx";
import type { ForumFeeds } from "./ForumFeeds.ts";
import type { TopicPost } from "./PostList.ts";
import { PostView } from "./PostView.tsx";
import styles from "./showComments.module.css";
import type { TopicFeed } from "./TopicFeed.ts";
import { threadsOf } from "./threadsOf.ts";
import { type FeedInteractions, useFeedInteractions } from "./useFeedInteractions.ts";

interface CommentsProps {
  feeds: ForumFeeds;
  feed: TopicFeed;
  post: TopicPost;
}

/** Shows a whole post with what was said to it, and takes more. */
export async function showComments(feeds: ForumFeeds, feed: TopicFeed, post: TopicPost): Promise<void> {
  const release = feed.model.occupy();
  await showAdaptiveSheet(
    (close) => <Comments feeds={feeds} feed={feed} post={post} onClose={() => close()} />,
    { isTall: true, label: AppStrings.t("messageRepliesTitle") },
  );
  release();
}

function Comments({ feeds, feed, post, onClose }: CommentsProps & { onClose: () => void }) {
  const { l10n, t } = useL10n();
  const { model } = feed;
  const interactions = useFeedInteractions(feeds, feed);
  const [scroller, setScroller] = useState<HTMLDivElement | null>(null);
  const width = useLength(scroller, "clientWidth");
  const comments = useSelector(
    feed,
    () => feed.commentsOf(post).flatMap(({ messageIds }) => model.message(messageIds[0]!) ?? []),
    shallowEqual,
  );
  const newest = useRef<HTMLLIElement>(null);
  const { shown, banner } = useWaitingComments(comments, {
    wasSentHere: ({ id, isSending }) => isSending || model.rowKey(id) !== id,
    showNewest: () => newest.current?.scrollIntoView({ block: "nearest" }),
    isNewestLast: true,
  });
  const answer = () => {
    const message = model.message(post.messageIds[0]!);
    if (message) interactions.onComment(message);
  };
  return (
    <div className={styles.sheet}>
      <SheetHandle />
      <div className={styles.header}>
        <h2 className={`${text.title} ${styles.title}`}>
          {t("topicChatCommentCount", { value1: comments.length })}
        </h2>
        <IconButton icon="close" label={l10n("commonClose")} onTap={onClose} />
      </div>
      <div ref={setScroller} className={styles.scroller}>
        <VoiceScope model={model}>
          {width > 0 && (
            <>
              <PostView feed={feed} post={post} width={width - 53} interactions={interactions} />
              {banner}
              {shown.length === 0 ? (
                <div className={styles.empty}>
                  <EmptyState icon="comments" title="momentsNoComments" compact />
                </div>
              ) : (
                <Threads
                  feed={feed}
                  comments={shown}
                  newest={newest}
                  width={width}
                  interactions={interactions}
                />
              )}
            </>
          )}
          <UnseenVoice className={styles.voice} focusList={() => scroller?.focus()} />
        </VoiceScope>
      </div>
      <Pressable className={`${text.body} ${styles.field}`} onTap={answer}>
        {l10n("topicChatBeKindPrompt")}
      </Pressable>
    </div>
  );
}

interface ThreadsProps {
  feed: TopicFeed;
  comments: readonly ChatMessage[];
  /** For where the newest of them stands. */
  newest: Ref<HTMLLIElement>;
  width: number;
  interactions: FeedInteractions;
}

function Threads({ feed, comments, newest, width, interactions }: ThreadsProps) {
  const { l10n, t } = useL10n();
  const [unfolded, setUnfolded] = useState<ReadonlySet<number>>(new Set());
  // Whoever answers here sees their answer, and whoever asks for what others said sees that.
  const [first] = useState(() => comments.at(-1)?.id ?? 0);
  const isUnfolded = (comment: ChatMessage, answers: readonly ChatMessage[]) =>
    unfolded.has(comment.id) || answers.some(({ id }) => id > first);
  const last = comments.at(-1);
  // As they were when they came: a comment doesn't jump away from whoever likes it.
  const likes = useRef(new Map<number, number>());
  for (const comment of comments)
    if (!likes.current.has(comment.id)) likes.current.set(comment.id, feed.likes.count(comment));
  const common = { feed, interactions };
  return (
    <section>
      <h3 className={`${text.footnote} ${styles.order}`}>{l10n("topicChatMostRelevant")}</h3>
      <ul className={styles.list}>
        {threadsOf(comments, ({ id }) => likes.current.get(id) ?? 0).map(({ comment, answers }) => (
          <li
            key={feed.model.rowKey(comment.id)}
            ref={comment === last || answers.includes(last!) ? newest : undefined}
          >
            <CommentView {...common} message={comment} width={width - 78} />
            {answers.length > 0 && (
              <div className={styles.answers}>
                {isUnfolded(comment, answers) ? (
                  answers.map((one) => (
                    <CommentView
                      key={feed.model.rowKey(one.id)}
                      {...common}
                      message={one}
                      width={width - 124}
                    />
                  ))
                ) : (
                  <Pressable
                    className={`${text.footnote} ${styles.more}`}
                    aria-expanded={false}
                    onTap={() => setUnfolded(new Set(unfolded).add(comment.id))}
                  >
                    {t("topicChatReplyCount", { value1: answers.length })}
                  </Pressable>
                )}
              </div>
            )}
          </li>
        ))}
      </ul>
    </section>
  );
}
