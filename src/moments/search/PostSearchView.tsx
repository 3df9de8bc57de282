import { type Ref, useEffect, useRef, useState } from "react";
import { emptyList } from "../../base/emptyList.ts";
import { useSelector } from "../../base/useSelector.ts";
import { chatRowHeight } from "../../chats/list/row/chatRowHeight.ts";
import { SearchHitRow } from "../../chats/search/SearchHitRow.tsx";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { LoadingNote } from "../../components/labels/LoadingNote.tsx";
import { NavHeader } from "../../components/NavHeader.tsx";
import { PagesEnd } from "../../components/rows/PagesEnd.tsx";
import { RowSearch } from "../../components/rows/RowSearch.tsx";
import { type RowKeys, VirtualRows } from "../../components/rows/VirtualRows.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { useNavigator, usePageState } from "../../navigation/usePage.ts";
import page from "../../theme/page.module.css";
import { useChannels } from "../useChannels.ts";
import { FoundPosts } from "./FoundPosts.ts";
import styles from "./PostSearchView.module.css";

/** Whoever types on isn't asked for yet. */
const pauseMs = 300;

/** Searches what channels published. */
export function PostSearchView({ channelIds = emptyList }: Pages["postSearch"]["input"]) {
  const field = useRef<HTMLInputElement>(null);
  const keys = useRef<RowKeys>(null);
  const [written, setWritten] = usePageState("query", "");
  const { channels, isComplete } = useChannels(channelIds);
  const hint = channelIds.length > 0 ? "momentsSearchChannelPosts" : "momentsSearchJoinedChannelPosts";
  const query = written.trim();
  const found = useFoundPosts(query, channelIds);
  useEffect(() => field.current?.focus({ preventScroll: true }), []);
  let pane = <EmptyState icon="search" title={hint} />;
  if (isComplete && channels.length === 0)
    pane = <EmptyState icon="search" title="momentsNoSearchableChannels" />;
  else if (query !== "") pane = found ? <Results key={query} found={found} keys={keys} /> : <Searching />;
  return (
    <div className={page.page}>
      <NavHeader title="topicChatSearch" />
      <RowSearch keys={keys} ref={field} value={written} placeholder={hint} onChange={setWritten} />
      {pane}
    </div>
  );
}

/** Undefined until the pause after the last letter is over. */
function useFoundPosts(query: string, channelIds: readonly number[]): FoundPosts | undefined {
  const account = useAccount();
  const [found, setFound] = useState<{ query: string; posts: FoundPosts }>();
  useEffect(() => {
    if (query === "") return;
    const posts = new FoundPosts(account, query, channelIds);
    const timer = setTimeout(() => {
      setFound({ query, posts });
      void posts.loadMore();
    }, pauseMs);
    return () => {
      clearTimeout(timer);
      posts.dispose();
    };
  }, [account, query, channelIds]);
  return found?.query === query ? found.posts : undefined;
}

function Searching() {
  const { l10n } = useL10n();
  return (
    <div className={styles.middle}>
      <LoadingNote>{l10n("momentsSearching")}</LoadingNote>
    </div>
  );
}

function Results({ found, keys }: { found: FoundPosts; keys: Ref<RowKeys> }) {
  const { l10n } = useL10n();
  const navigator = useNavigator();
  const [scroller, setScroller] = useState<HTMLDivElement | null>(null);
  const posts = useSelector(found, (list) => list.items);
  const state = useSelector(found, (list) => list.state);
  const open = (index: number) => {
    const { chatId, message } = posts[index]!;
    void navigator.push("channelPost", { chatId, messageId: message.id });
  };
  if (posts.length === 0 && state === "complete")
    return <EmptyState icon="search" title="momentsNoPostsFound" />;
  if (posts.length === 0 && state !== "failed") return <Searching />;
  return (
    <div ref={setScroller} className={page.scroller}>
      {posts.length > 0 && (
        <VirtualRows
          ref={keys}
          scroller={scroller}
          count={posts.length}
          rowHeight={chatRowHeight}
          label={l10n("momentsSearchChannelPosts")}
          keyAt={(index) => posts[index]!.key}
          onOpen={open}
          onNearEnd={() => state === "idle" && void found.loadMore()}
        >
          {(index) => <SearchHitRow hit={posts[index]!} onOpen={() => open(index)} />}
        </VirtualRows>
      )}
      <PagesEnd list={found} />
    </div>
  );
}
