/*
 * Lists a forum's topics under a search field and a button that leads to the chat of all topics.
 * The pane asks the account's topic list to load, filters it by the query and opens the tapped
 * topic as a chat page. When the filter leaves nothing, NoTopics takes the place of the rows and
 * tells from the list's loading state whether to show placeholders, a failure or an empty result.
 */
import { useEffect, useRef, useState } from "react";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { ChatRowSkeleton } from "../../chats/list/row/ChatRowSkeleton.tsx";
import { SearchField } from "../../components/frosted/SearchField.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { TapTarget } from "../../components/rows/TapTarget.tsx";
import { type RowKeys, VirtualRows } from "../../components/rows/VirtualRows.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useNavigator, usePageState } from "../../navigation/usePage.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import text from "../../theme/text.module.css";
import type { ForumTopic } from "../topics/ForumTopic.ts";
import type { TopicList } from "../topics/TopicList.ts";
import { TopicRow, topicRowHeight } from "./TopicRow.tsx";
import styles from "./TopicsPane.module.css";
import { topicRowLabel } from "./topicRowLabel.ts";

/** One forum's topics, and above them the ways to all of them and to one by its name. */
export function TopicsPane({ forum }: { forum: ChatSummary }) {
  const { l10n } = useL10n();
  const navigator = useNavigator();
  const { chatId } = forum;
  const list = useAccount().topics.of(chatId);
  // The void makes the effect return undefined; React would otherwise take the promise for a
  // cleanup function. It runs again when another list object comes in.
  useEffect(() => void list.load(), [list]);
  // The chat id is part of the key, so the search text of one forum does not turn up in another.
  const [query, setQuery] = usePageState(`search ${chatId}`, "");
  // Kept as state and not as a ref, because VirtualRows needs another render once the element
  // exists.
  const [scroller, setScroller] = useState<HTMLDivElement | null>(null);
  // Shared by the search field and the rows. It is null while NoTopics stands in place of the
  // rows.
  const keys = useRef<RowKeys>(null);
  // Shallow comparison lets a new array with the same topics in the same order count as unchanged,
  // which spares a render.
  const topics = useSelector(list, () => list.search(query), shallowEqual);
  // Both the tap on a row and the onOpen of VirtualRows come through here, so they open the same
  // page with the same title and seed message.
  const open = ({ id: topicId, name: title, lastMessage: seedMessage }: ForumTopic) =>
    void navigator.push("chat", { chatId, topicId, title, seedMessage });
  return (
    <div className={styles.pane}>
      <div className={styles.top}>
        <SearchField keys={keys} value={query} onChange={setQuery} />
        <Pressable className={styles.all} onTap={() => void navigator.push("topicChat", { chat: forum })}>
          <AppIcon icon="topics" size={24} color="var(--brand)" />
          <span className={text.bodyLarge}>{l10n("topicChatAllTopics")}</span>
        </Pressable>
      </div>
      <div ref={setScroller} className={styles.scroller}>
        {topics.length === 0 ? (
          <NoTopics list={list} isSearch={query.trim() !== ""} />
        ) : (
          <VirtualRows
            ref={keys}
            scroller={scroller}
            label={l10n("topicChatAllTopics")}
            count={topics.length}
            rowHeight={topicRowHeight}
            keyAt={(index) => topics[index]!.id}
            labelAt={(index) => topicRowLabel(topics[index]!)}
            onOpen={(index) => open(topics[index]!)}
          >
            {(index) => (
              <TapTarget onTap={() => open(topics[index]!)}>
                <TopicRow topic={topics[index]!} />
              </TapTarget>
            )}
          </VirtualRows>
        )}
      </div>
    </div>
  );
}

/** Why there is nothing to choose from. */
function NoTopics({ list, isSearch }: { list: TopicList; isSearch: boolean }) {
  // The selector builds a new object each time it runs; without shallowEqual each run would look
  // like a change.
  const { isLoading, hasFailed, isComplete } = useSelector(
    list,
    ({ isLoading, hasFailed, isComplete }) => ({ isLoading, hasFailed, isComplete }),
    shallowEqual,
  );
  // Loading is tested before failure, so an earlier error is not shown while the list reports that
  // it is loading.
  if (isLoading) return Array.from({ length: 6 }, (_, index) => <ChatRowSkeleton key={index} />);
  // Without a network the answer may still come, once there is one.
  const found = isSearch ? "chatNoTopicsFound" : "chatNoTopics";
  // Only a complete list can prove that nothing is there. A search without a hit gives
  // "chatLoadingTopics" while isComplete is false, and "chatNoTopicsFound" once it is true.
  const reason = isComplete ? found : "chatLoadingTopics";
  return (
    <div className={styles.empty}>
      {hasFailed ? (
        <LoadFailure error={list.error} onRetry={() => void list.load()} />
      ) : (
        <EmptyState icon="topics" title={reason} compact />
      )}
    </div>
  );
}
