import { type KeyboardEvent, type ReactNode, useEffect, useRef, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { Choices } from "../../components/controls/Choices.tsx";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { FrostedBar } from "../../components/frosted/FrostedBar.tsx";
import { SearchField } from "../../components/frosted/SearchField.tsx";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { PageName } from "../../components/labels/PageName.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { useAimedAt } from "../../components/pressable/useAimedAt.ts";
import { PagesEnd } from "../../components/rows/PagesEnd.tsx";
import { useSearchTop } from "../../components/rows/useSearchTop.ts";
import { type RowKeys, VirtualRows } from "../../components/rows/VirtualRows.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useTelegramText } from "../../l10n/useTelegramText.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { ChatTarget } from "../../navigation/Pages.ts";
import { useNavigator, usePageBack, usePageModel, usePageState } from "../../navigation/usePage.ts";
import page from "../../theme/page.module.css";
import text from "../../theme/text.module.css";
import { archiveRowLabel } from "../list/row/archiveRowLabel.ts";
import { chatRowHeight } from "../list/row/chatRowHeight.ts";
import { chatRowLabel } from "../list/row/chatRowLabel.ts";
import type { SearchHit } from "./SearchHit.ts";
import { SearchHitRow } from "./SearchHitRow.tsx";
import { SearchTab } from "./SearchTab.ts";
import styles from "./SearchView.module.css";
import { SearchViewModel } from "./SearchViewModel.ts";
import { targetOfHit } from "./targetOfHit.ts";

/** Searches chats, people and the messages of all chats. */
export function SearchView({ onOpenChat }: { onOpenChat?: (chat: ChatTarget) => void }) {
  const { l10n } = useL10n();
  useTelegramText();
  const navigator = useNavigator();
  const back = usePageBack();
  const field = useRef<HTMLInputElement>(null);
  const keys = useRef<RowKeys>(null);
  const [scroller, setScroller] = useState<HTMLDivElement | null>(null);
  const account = useAccount();
  const { chats: store } = account;
  const model = usePageModel("search", () => new SearchViewModel(account));
  const [query, setQuery] = usePageState("query", "");
  const [tab, setTab] = usePageState<SearchTab>("tab", "chats");
  // At once: whoever comes here by keyboard types on.
  useEffect(() => field.current?.focus({ preventScroll: true }), []);
  const found = model.found(tab);
  const hits = useAimedAt(
    scroller,
    useSelector(found, () => found.items),
  );
  const state = useSelector(found, () => found.state);
  const isStale = useSelector(found, () => found.isStale);
  useSearchTop(
    scroller,
    useSelector(found, () => found.shown),
  );

  const open = async (hit: SearchHit) => {
    if (hit.kind === "archive") return navigator.push("archivedChats", { onOpenChat });
    try {
      const target = await targetOfHit(hit, store);
      if (!target || found.isDisposed) return;
      if (onOpenChat) onOpenChat(target);
      else void navigator.push("chat", target);
    } catch (error) {
      if (!found.isDisposed) showFailure(error);
    }
  };
  const search = (nextQuery: string, nextTab: SearchTab) => {
    setQuery(nextQuery);
    setTab(nextTab);
    keys.current?.reset();
    model.search(nextQuery, nextTab);
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key !== "Escape" || query === "") return;
    event.preventDefault();
    search("", tab);
  };

  let pane: ReactNode = null;
  const isInvited = query.trim() === "" && tab === "chats";
  const isFruitless = !isInvited && hits.length === 0 && state === "complete";
  if (isInvited) {
    pane = <EmptyState title="chatsSearchPlaceholder" icon="search" />;
  } else if (hits.length > 0) {
    pane = (
      <div className={styles.found} aria-busy={isStale}>
        <VirtualRows
          ref={keys}
          scroller={scroller}
          count={hits.length}
          rowHeight={chatRowHeight}
          label={SearchTab.label(tab)}
          keyAt={(index) => hits[index]!.key}
          labelAt={(index) => {
            const hit = hits[index]!;
            if (hit.kind === "archive") return archiveRowLabel(store.list("archive"));
            return hit.kind === "chat" ? chatRowLabel(store.find(hit.chat.chatId) ?? hit.chat) : undefined;
          }}
          onNearEnd={() => void found.loadMore()}
          onOpen={(index) => void open(hits[index]!)}
        >
          {(index) => <SearchHitRow hit={hits[index]!} onOpen={() => void open(hits[index]!)} />}
        </VirtualRows>
      </div>
    );
  }
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: it only hears what its content leaves over
    <div className={page.page} onKeyDown={onKeyDown}>
      <PageName>topicChatSearch</PageName>
      <FrostedBar className={page.top}>
        <div className={classNames(page.searchLine, styles.searchLine)}>
          {back && <IconButton icon="back" label={l10n("commonBack")} onTap={back} />}
          <SearchField
            ref={field}
            keys={keys}
            className={styles.field}
            value={query}
            onChange={(value) => search(value, tab)}
          />
        </div>
        <Choices role="tablist" aria-label={l10n("chatsSearchPlaceholder")} className={styles.tabs}>
          {SearchTab.values.map((value) => (
            <Pressable
              key={value}
              role="tab"
              aria-selected={value === tab}
              className={classNames(styles.tab, text.callout)}
              onTap={() => value !== tab && search(query, value)}
            >
              {SearchTab.label(value)}
            </Pressable>
          ))}
        </Choices>
      </FrostedBar>
      <div ref={setScroller} className={page.scroller}>
        {pane}
        {!isInvited && <PagesEnd list={found} />}
        <div role="status" className={styles.told}>
          {isFruitless && (
            <EmptyState
              title={tab === "chats" ? "chatsSearchNoResults" : "chatSearchNoMessagesFound"}
              icon="search"
            />
          )}
        </div>
      </div>
    </div>
  );
}
