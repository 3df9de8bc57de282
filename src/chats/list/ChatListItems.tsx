import { useEffect, useEffectEvent, useLayoutEffect, useState } from "react";
import { useLength } from "../../base/useLength.ts";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { SearchPill } from "../../components/frosted/SearchPill.tsx";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { giveFocusTo, isFocusLost } from "../../components/overlay/focus.ts";
import { TapTarget } from "../../components/rows/TapTarget.tsx";
import { VirtualRows } from "../../components/rows/VirtualRows.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import { useTheme } from "../../theme/useTheme.ts";
import { animateScroll } from "./animateScroll.ts";
import { ChatItem } from "./ChatItem.tsx";
import styles from "./ChatListItems.module.css";
import type { ChatListViewState } from "./ChatListViewState.ts";
import {
  assistantInsertionIndex,
  firstUnreadOffset,
  searchEntryHeight,
  visibleRowCount,
} from "./listGeometry.ts";
import { archiveRowLabel } from "./row/archiveRowLabel.ts";
import { ChatRowSkeleton } from "./row/ChatRowSkeleton.tsx";
import { chatRowHeight } from "./row/chatRowHeight.ts";
import { chatRowLabel } from "./row/chatRowLabel.ts";
import { GroupAssistantRow } from "./row/GroupAssistantRow.tsx";

const noChats: readonly ChatSummary[] = [];

interface ChatListItemsProps {
  screen: ChatListViewState;
  selectedChatId: number | undefined;
}

/** The scrolling part of the chat list: the way to the search, the archive, and the chats. */
export function ChatListItems({ screen, selectedChatId }: ChatListItemsProps) {
  const { l10n } = useL10n();
  const { model } = screen;
  const { chats, archived, isLoading, loadError } = useSelector(
    model,
    () => ({
      chats: model.chats,
      archived: model.isAllFilter ? model.archivedChats : noChats,
      isLoading: model.isInitialLoading,
      loadError: model.loadError,
    }),
    shallowEqual,
  );
  const { hasSearch, placement } = useTheme((theme) => ({
    hasSearch: theme.showChatListSearch,
    placement: theme.groupAssistantPlacement,
  }));
  const openSwipeChatId = useSelector(screen, () => screen.openSwipeChatId);
  const [scroller, setScroller] = useState<HTMLDivElement | null>(null);
  const rowCount = visibleRowCount(useLength(scroller, "clientHeight"));

  const hasArchive = archived.length > 0 && !isLoading;
  const archiveIndex = hasArchive ? assistantInsertionIndex(chats, archived, rowCount, placement) : null;
  const isArchiveOnTop = hasArchive && placement === "top";
  const hasSearchInList = hasSearch && !isArchiveOnTop;
  const spaceAbove = hasSearchInList ? searchEntryHeight : 0;
  const rowTotal = chats.length + (hasArchive ? 1 : 0);
  const chatAt = (index: number): ChatSummary | undefined => {
    if (index === archiveIndex) return undefined;
    return chats[archiveIndex !== null && index > archiveIndex ? index - 1 : index];
  };

  useLayoutEffect(() => {
    screen.list = {
      firstUnreadOffset: () => firstUnreadOffset(model.chats, archiveIndex, spaceAbove),
      canScroll: () => scroller !== null,
      // The rows that it scrolls to may be drawn only now.
      scrollTo: (offset) => requestAnimationFrame(() => scroller && animateScroll(scroller, offset)),
    };
    return () => {
      screen.list = null;
    };
  }, [screen, model, scroller, archiveIndex, spaceAbove]);

  // The archive hides above the first chat until the list is pulled down.
  useLayoutEffect(() => {
    if (scroller && isArchiveOnTop && scroller.scrollTop < chatRowHeight / 2)
      scroller.scrollTop = chatRowHeight;
  }, [scroller, isArchiveOnTop]);

  // At the start nothing has the keyboard, and what the user signed in with is gone. A chat that opens beside the list
  // takes it itself.
  const hasRows = rowTotal > 0 && !isLoading;
  const isAlone = useEffectEvent(() => selectedChatId === undefined);
  useEffect(() => {
    // Nobody has pressed a key yet who would want to see where the keyboard is.
    if (hasRows && isAlone() && isFocusLost())
      giveFocusTo([], navigator.userActivation.hasBeenActive ? undefined : false);
  }, [hasRows]);

  const search = hasSearch && (
    <div className={styles.search}>
      <SearchPill onTap={() => screen.openSearch()} />
    </div>
  );
  return (
    <>
      {!hasSearchInList && search}
      <div ref={setScroller} className={styles.scroller}>
        {hasSearchInList && search}
        {isLoading && Array.from({ length: rowCount }, (_, index) => <ChatRowSkeleton key={index} />)}
        {!isLoading && rowTotal === 0 && (
          <div className={styles.empty}>
            {loadError ? (
              <LoadFailure error={loadError} onRetry={() => model.loadMore()} />
            ) : (
              <EmptyState title="chatListNoChats" icon="chats" compact />
            )}
          </div>
        )}
        {rowTotal > 0 && (
          <VirtualRows
            scroller={scroller}
            label={l10n("tabMessages")}
            count={rowTotal}
            rowHeight={chatRowHeight}
            spaceAbove={spaceAbove}
            keyAt={(index) => chatAt(index)?.chatId ?? "archive"}
            isSelected={(index) => selectedChatId !== undefined && chatAt(index)?.chatId === selectedChatId}
            labelAt={(index) => {
              const chat = chatAt(index);
              return chat ? chatRowLabel(chat) : archiveRowLabel(archived);
            }}
            onOpen={(index) => {
              const chat = chatAt(index);
              if (chat) screen.openChat(chat);
              else screen.openArchive();
            }}
            onMenu={(index, row) => {
              const chat = chatAt(index);
              if (chat) void screen.openMenu(chat, row);
            }}
            onNearEnd={() => model.loadMore()}
          >
            {(index) => {
              const chat = chatAt(index);
              return chat ? (
                <ChatItem
                  chat={chat}
                  screen={screen}
                  isSelected={chat.chatId === selectedChatId}
                  isSwipeOpen={chat.chatId === openSwipeChatId}
                />
              ) : (
                <TapTarget onTap={() => screen.openArchive()}>
                  <GroupAssistantRow chats={archived} onMarkRead={() => model.markArchiveRead()} />
                </TapTarget>
              );
            }}
          </VirtualRows>
        )}
      </div>
    </>
  );
}
