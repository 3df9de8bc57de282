/*
 * Shows a feed's posts in a virtual list with an end marker, or a failure, an empty state or a
 * progress ring while there are no rows. The feed holds the rows and the scroll handling: the list
 * hands itself over through feed.attach and reports movement to feed.onMove, and the pill for new
 * posts calls back into the feed. Comments open over showComments, and the other actions of a post
 * go through useFeedInteractions.
 */
import { useCallback, useEffect, useState } from "react";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { NewPostsPill } from "../../chat/post/NewPostsPill.tsx";
import { postWidth } from "../../chat/post/postWidth.ts";
import { FailedEndView } from "../../chat/screen/FailedEndView.tsx";
import { UnseenVoice } from "../../chat/screen/overlays/UnseenVoice.tsx";
import { VoiceScope } from "../../chat/screen/VoiceScope.tsx";
import { TranscriptList } from "../../chat/transcript/TranscriptList.tsx";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { lifecycleState } from "../../platform/AppLifecycle.ts";
import text from "../../theme/text.module.css";
import styles from "./FeedList.module.css";
import type { ForumFeeds } from "./ForumFeeds.ts";
import type { TopicPost } from "./PostList.ts";
import { PostView } from "./PostView.tsx";
import { showComments } from "./showComments.tsx";
import type { TopicFeed } from "./TopicFeed.ts";
import { useFeedInteractions } from "./useFeedInteractions.ts";

interface FeedListProps {
  feeds: ForumFeeds;
  feed: TopicFeed;
}

/** The posts of one feed, or what there is instead of them. */
export function FeedList({ feeds, feed }: FeedListProps) {
  const { l10n } = useL10n();
  const interactions = useFeedInteractions(feeds, feed);
  const rows = useSelector(feed, () => feed.rows);
  const hasFailed = useSelector(feed, () => feed.hasFailed);
  const isEmpty = useSelector(feed, () => feed.isEmpty);
  // The object is new on each run of the selector, so shallowEqual is what keeps unchanged news
  // from rendering the list again. Its keys are the props that NewPostsPill takes.
  const news = useSelector(
    feed,
    ({ newCount, hasMoreNew, isJumping }) => ({ count: newCount, hasMore: hasMoreNew, isLoading: isJumping }),
    shallowEqual,
  );
  const title = useSelector(feed.model, (chat) => chat.title);
  // A starting value until TranscriptList reports the real width through onWidth; postWidth then
  // derives the width of a post from it.
  const [width, setWidth] = useState(360);
  // Kept stable because render depends on it: a new function here would make a new render function
  // as well.
  const open = useCallback((post: TopicPost) => void showComments(feeds, feed, post), [feeds, feed]);
  // Rows are posts or the word "end", which stands for the marker below the last post. The
  // function changes only with its dependencies, so the list gets the same one while feed,
  // handlers and width stay the same. A value that is used inside but missing from them would go
  // stale.
  const render = useCallback(
    (post: TopicPost | "end") =>
      // The list leads the keyboard to what stands directly in a row.
      post === "end" ? (
        <FeedEnd feed={feed} />
      ) : (
        <PostView
          feed={feed}
          post={post}
          width={postWidth(width)}
          interactions={interactions}
          onShowComments={open}
          className={styles.post}
        />
      ),
    [feed, interactions, open, width],
  );
  // Telegram's own messages count as unread too, and nobody will ever scroll to them.
  useEffect(() => {
    // Only an app in the foreground marks messages as read; in any other state the unread count is
    // left as it is.
    if (isEmpty && lifecycleState() === "resumed") void feed.model.markLoadedMessagesRead();
  }, [feed, isEmpty]);
  // The order matters: a failure is shown before emptiness, and a feed that has neither failed nor
  // is known to be empty counts as loading.
  if (rows.length === 0) {
    return (
      <div className={styles.middle}>
        {hasFailed ? (
          <FailedEndView model={feed.model} end="olderEnd" />
        ) : isEmpty ? (
          <EmptyState icon="topics" title="topicChatAwaitingYourPost" />
        ) : (
          <div className={`${text.footnote} ${styles.loading}`}>
            <ProgressRing size={28} />
            {l10n("topicChatLoading")}
          </div>
        )}
      </div>
    );
  }
  // The voice scope surrounds both the posts and UnseenVoice, so they share the one made for this
  // model. Returning to the newest post can fail, and the pill's handler shows that to the user.
  return (
    <VoiceScope model={feed.model}>
      <div className={styles.feed}>
        <TranscriptList
          ref={feed.attach}
          rows={rows}
          render={render}
          label={title}
          onMove={feed.onMove}
          onWidth={setWidth}
        />
        <NewPostsPill
          {...news}
          onTap={() => void feed.returnToNewest().catch(showFailure)}
          focusList={feed.focusList}
        />
        <UnseenVoice className={styles.voice} focusList={feed.focusList} />
      </div>
    </VoiceScope>
  );
}

/** Below the last post that is loaded. */
function FeedEnd({ feed }: { feed: TopicFeed }) {
  const { l10n } = useL10n();
  const hasFailed = useSelector(feed, () => feed.hasFailed);
  // Read from the model, while the failure is read from the feed, so the end marker listens to
  // both.
  const hasMore = useSelector(feed.model, (chat) => chat.hasMoreOlder);
  // A failure comes before the ring, which would otherwise keep turning although loading has
  // stopped. The same view appears in FeedList when there are no rows at all.
  if (hasFailed) return <FailedEndView model={feed.model} end="olderEnd" />;
  // The ring means that older posts remain to be loaded; once hasMoreOlder is false, the closing
  // text takes its place.
  return (
    <div className={`${text.footnote} ${styles.end}`}>
      {hasMore ? <ProgressRing label={l10n("topicChatLoading")} /> : l10n("topicChatNoMoreContent")}
    </div>
  );
}
