import { useCallback, useLayoutEffect, useMemo, useState } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { BubbleWidthContext } from "../../chat/bubbles/BubbleWidth.ts";
import { NewPostsPill } from "../../chat/post/NewPostsPill.tsx";
import { postWidth } from "../../chat/post/postWidth.ts";
import type { RowAnchor } from "../../chat/transcript/ScrollAnchor.ts";
import { TranscriptList } from "../../chat/transcript/TranscriptList.tsx";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { LoadingNote } from "../../components/labels/LoadingNote.tsx";
import { NavHeader } from "../../components/NavHeader.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useModels } from "../../models/useModels.ts";
import { type PageRef, type Pages, pageRef } from "../../navigation/Pages.ts";
import { useNavigator, usePageState } from "../../navigation/usePage.ts";
import page from "../../theme/page.module.css";
import type { Post } from "../postCard/Post.ts";
import styles from "./ChannelMomentsView.module.css";
import { FeedPostCard } from "./FeedPostCard.tsx";
import { FeedReader } from "./FeedReader.ts";
import { type FeedRecord, feedRows } from "./feedRows.ts";
import { GivenChannels } from "./GivenChannels.ts";
import { joinedFeed } from "./joinedFeed.ts";
import { MergedFeed } from "./MergedFeed.ts";
import { RecentComments } from "./RecentComments.ts";

/** What channels published lately, as one list. */
export function ChannelMomentsView(props: Pages["channelMoments"]["input"]) {
  const { title, channelIds = [], showsBack = true, onOpenPost } = props;
  const { l10n } = useL10n();
  const navigator = useNavigator();
  const open = useCallback(
    (ref: PageRef) => (onOpenPost ? onOpenPost(ref) : void navigator.push(ref.name, ref.input as never)),
    [navigator, onOpenPost],
  );
  const isForAll = channelIds.length === 0;
  const emptyTitle = isForAll ? "momentsNoFriendPosts" : "momentsNoChannelContent";
  return (
    <div className={page.page}>
      <NavHeader
        title={title}
        showBack={showsBack}
        trailing={
          <>
            <IconButton
              icon="search"
              label={l10n(isForAll ? "momentsSearchJoinedChannelPosts" : "momentsSearchChannelPosts")}
              onTap={() => open(pageRef("postSearch", { channelIds }))}
            />
            <IconButton
              icon="compose"
              label={l10n("momentsCreatePostTitle")}
              onTap={() => open(pageRef("newPost", { channelIds }))}
            />
          </>
        }
      />
      <Feed
        key={channelIds.join()}
        label={l10n(title)}
        channelIds={channelIds}
        emptyTitle={emptyTitle}
        onOpen={open}
      />
    </div>
  );
}

interface FeedProps {
  label: string;
  channelIds: readonly number[];
  emptyTitle: "momentsNoChannelContent" | "momentsNoFriendPosts";
  onOpen: (page: PageRef) => void;
}

function Feed({ label, channelIds, emptyTitle, onOpen }: FeedProps) {
  const { feed, comments, reader } = useFeed(channelIds);
  const posts = useSelector(feed, (model) => model.posts);
  const state = useSelector(feed, (model) => model.state);
  const [width, setWidth] = useState(360);
  const [unfolded] = useState(() => new Set<string>());
  const rows = useMemo(() => feedRows(posts, state), [posts, state]);
  useLayoutEffect(() => reader.holdTop(), [reader, posts]);
  const openPost = useCallback(
    ({ chatId, messages }: Post) => onOpen(pageRef("channelPost", { chatId, messageId: messages[0]!.id })),
    [onOpen],
  );
  const newCount = useSelector(feed, (model) => model.newCount);
  const retry = useCallback(() => feed.retry(), [feed]);
  const render = useCallback(
    (record: FeedRecord) =>
      typeof record === "string" ? (
        <FeedEnd state={record} error={feed.error} onRetry={retry} />
      ) : (
        <FeedPostCard post={record} comments={comments} unfolded={unfolded} onOpen={openPost} />
      ),
    [feed, comments, unfolded, openPost, retry],
  );
  if (posts.length === 0)
    return <NoPosts state={state} error={feed.error} emptyTitle={emptyTitle} onRetry={retry} />;
  return (
    <div className={styles.feed}>
      <BubbleWidthContext value={postWidth(width)}>
        <TranscriptList
          ref={reader.attach}
          rows={rows}
          render={render}
          label={label}
          onMove={reader.onMove}
          onWidth={setWidth}
        />
      </BubbleWidthContext>
      <NewPostsPill count={newCount} onTap={() => reader.showNew()} focusList={reader.focusList} />
    </div>
  );
}

function useFeed(channelIds: readonly number[]) {
  const account = useAccount();
  const { ghostMode } = useModels();
  const [anchor, keepAnchor] = usePageState<RowAnchor | undefined>("anchor", undefined);
  const parts = useMemo(() => {
    const { td, chats, unwanted } = account;
    const isForAll = channelIds.length === 0;
    const feed = isForAll
      ? joinedFeed(account)
      : new MergedFeed(td, new GivenChannels(chats, channelIds), unwanted);
    const comments = new RecentComments(td, unwanted);
    const reader = new FeedReader<FeedRecord>(feed, comments, td, ghostMode, isForAll ? anchor : undefined);
    return { isForAll, feed, comments, reader };
    // The anchor is that of the start.
  }, [account, ghostMode]);
  useLayoutEffect(() => {
    const { isForAll, feed, comments, reader } = parts;
    feed.open({ isReturning: reader.isReturning });
    return () => {
      keepAnchor(reader.anchor);
      reader.dispose();
      comments.dispose();
      if (isForAll) feed.close();
      else feed.dispose();
    };
  }, [parts]);
  return parts;
}

interface FeedEndProps<S> {
  state: S;
  error: unknown;
  onRetry: () => void;
}

function NoPosts({
  state,
  error,
  emptyTitle,
  onRetry,
}: Pick<FeedProps, "emptyTitle"> & FeedEndProps<string>) {
  const { l10n } = useL10n();
  if (state === "failed") return <LoadFailure error={error} onRetry={onRetry} />;
  return (
    <div className={styles.middle}>
      {state === "complete" ? (
        <EmptyState icon="moments" title={emptyTitle} />
      ) : (
        <LoadingNote>{l10n("momentsLoadingPosts")}</LoadingNote>
      )}
    </div>
  );
}

function FeedEnd({ state, error, onRetry }: FeedEndProps<Exclude<FeedRecord, Post>>) {
  if (state === "failed") return <LoadFailure error={error} onRetry={onRetry} />;
  return <div className={styles.end}>{state === "loading" && <LoadingNote />}</div>;
}
