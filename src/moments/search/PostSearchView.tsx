import { type Ref, useEffect, useMemo, useRef, useState } from "react";
import { emptyList } from "../../base/emptyList.ts";
import { TypedSearch } from "../../base/TypedSearch.ts";
import { useSelector } from "../../base/useSelector.ts";
import { chatRowHeight } from "../../chats/list/row/chatRowHeight.ts";
import { SearchHit } from "../../chats/search/SearchHit.ts";
import { SearchHitRow } from "../../chats/search/SearchHitRow.tsx";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { LoadingNote } from "../../components/labels/LoadingNote.tsx";
import { NavHeader } from "../../components/NavHeader.tsx";
import { PagesEnd } from "../../components/rows/PagesEnd.tsx";
import { RowSearch } from "../../components/rows/RowSearch.tsx";
import { useSearchTop } from "../../components/rows/useSearchTop.ts";
import { type RowKeys, VirtualRows } from "../../components/rows/VirtualRows.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { useNavigator, usePageModel, usePageState } from "../../navigation/usePage.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import page from "../../theme/page.module.css";
import { useChannels } from "../useChannels.ts";
import { foundPosts } from "./foundPosts.ts";
import styles from "./PostSearchView.module.css";

/** Searches what channels published. */
export function PostSearchView({ channelIds = emptyList }: Pages["postSearch"]["input"]) {
  const field = useRef<HTMLInputElement>(null);
  const keys = useRef<RowKeys>(null);
  const account = useAccount();
  const search = usePageModel(
    "search",
    () => new TypedSearch<ChatMessage>((query) => foundPosts(account, query, channelIds)),
  );
  const [written, setWritten] = usePageState("query", "");
  const { channels, isComplete } = useChannels(channelIds);
  const hint = channelIds.length > 0 ? "momentsSearchChannelPosts" : "momentsSearchJoinedChannelPosts";
  useEffect(() => field.current?.focus({ preventScroll: true }), []);
  let pane = <EmptyState icon="search" title={hint} />;
  if (isComplete && channels.length === 0)
    pane = <EmptyState icon="search" title="momentsNoSearchableChannels" />;
  else if (written.trim() !== "") pane = <Results search={search} keys={keys} />;
  return (
    <div className={page.page}>
      <NavHeader title="topicChatSearch" />
      <RowSearch
        keys={keys}
        ref={field}
        value={written}
        placeholder={hint}
        onChange={(text) => {
          setWritten(text);
          search.type(text);
        }}
      />
      {pane}
    </div>
  );
}

function Searching() {
  const { l10n } = useL10n();
  return (
    <div className={styles.middle}>
      <LoadingNote>{l10n("momentsSearching")}</LoadingNote>
    </div>
  );
}

function Results({ search, keys }: { search: TypedSearch<ChatMessage>; keys: Ref<RowKeys> }) {
  const { l10n } = useL10n();
  const navigator = useNavigator();
  const [scroller, setScroller] = useState<HTMLDivElement | null>(null);
  const messages = useSelector(search, (model) => model.items);
  const state = useSelector(search, (model) => model.state);
  useSearchTop(
    scroller,
    useSelector(search, (model) => model.shown),
  );
  const posts = useMemo(() => messages.map(SearchHit.message), [messages]);
  const open = (index: number) => {
    const { chatId = 0, id: messageId } = messages[index]!;
    void navigator.push("channelPost", { chatId, messageId });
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
          onNearEnd={() => void search.loadMore()}
        >
          {(index) => <SearchHitRow hit={posts[index]!} onOpen={() => open(index)} />}
        </VirtualRows>
      )}
      <PagesEnd list={search} />
    </div>
  );
}
