import { useEffect, useState } from "react";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { ChatRowSkeleton } from "../../chats/list/row/ChatRowSkeleton.tsx";
import { ChatRowView } from "../../chats/list/row/ChatRowView.tsx";
import { chatRowHeight } from "../../chats/list/row/chatRowHeight.ts";
import { chatRowLabel } from "../../chats/list/row/chatRowLabel.ts";
import { useStartedModel } from "../../chats/model/useStartedModel.ts";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { TapTarget } from "../../components/rows/TapTarget.tsx";
import { VirtualRows } from "../../components/rows/VirtualRows.tsx";
import { TabHeader } from "../../components/TabHeader.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { type PageRef, pageRef } from "../../navigation/Pages.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import { useTheme } from "../../theme/useTheme.ts";
import { ChatWallpaperLayer } from "../../theme/wallpaper/ChatWallpaperLayer.tsx";
import styles from "./TopicChannelsView.module.css";

/** Whether all chats are known, among which forums could be. */
type Search = "running" | "complete" | "failed";

/** The tab with the forums that the user joined. */
export function TopicChannelsView({ onOpenPage }: { onOpenPage?: (page: PageRef) => void }) {
  const wallpaperId = useTheme((theme) => theme.chatWallpaperId);
  return (
    <ChatWallpaperLayer wallpaperId={wallpaperId}>
      <TabHeader title="tabChannels" />
      <Forums onOpenPage={onOpenPage} />
    </ChatWallpaperLayer>
  );
}

function Forums({ onOpenPage }: { onOpenPage?: (page: PageRef) => void }) {
  const { l10n } = useL10n();
  const navigator = useNavigator();
  const model = useStartedModel();
  const { store } = model;
  const [scroller, setScroller] = useState<HTMLDivElement | null>(null);
  const [search, setSearch] = useState<Search>("running");
  const forums = useSelector(model, () => forumsOf([...model.chats, ...model.archivedChats]), shallowEqual);
  useEffect(() => {
    if (search !== "running") return;
    let isWanted = true;
    void Promise.all([store.loadAll("main", () => isWanted), store.loadAll("archive", () => isWanted)]).then(
      (found) => isWanted && setSearch(found.every(Boolean) ? "complete" : "failed"),
    );
    return () => {
      isWanted = false;
    };
  }, [store, search]);

  const open = (chat: ChatSummary) => {
    if (onOpenPage) onOpenPage(pageRef("topicChat", { chat, showsBack: false }));
    else void navigator.push("topicChat", { chat });
  };
  return (
    <div ref={setScroller} className={styles.scroller}>
      {forums.length > 0 && (
        <VirtualRows
          scroller={scroller}
          label={l10n("tabChannels")}
          count={forums.length}
          rowHeight={chatRowHeight}
          keyAt={(index) => forums[index]!.chatId}
          labelAt={(index) => chatRowLabel(forums[index]!)}
          onOpen={(index) => open(forums[index]!)}
        >
          {(index) => (
            <TapTarget onTap={() => open(forums[index]!)}>
              <ChatRowView chat={forums[index]!} />
            </TapTarget>
          )}
        </VirtualRows>
      )}
      {search === "failed" && (
        <div className={styles.state}>
          <LoadFailure
            error={store.errorOf("main") ?? store.errorOf("archive")}
            onRetry={() => setSearch("running")}
          />
        </div>
      )}
      {forums.length === 0 && search === "running" && [0, 1, 2].map((row) => <ChatRowSkeleton key={row} />)}
      {forums.length === 0 && search === "complete" && <NoForums />}
    </div>
  );
}

function NoForums() {
  return (
    <div className={styles.state}>
      <EmptyState icon="topics" title="channelsNoTopicChannels" compact />
    </div>
  );
}

/** The chat with the newest message first. */
function forumsOf(chats: readonly ChatSummary[]): readonly ChatSummary[] {
  return chats
    .filter(({ viewAsTopics }) => viewAsTopics)
    .sort((a, b) => b.lastMessageDate - a.lastMessageDate);
}
