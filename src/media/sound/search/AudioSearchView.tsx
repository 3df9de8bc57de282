import { type ReactNode, useEffect, useRef, useState } from "react";
import { classNames } from "../../../base/classNames.ts";
import { useSelector } from "../../../base/useSelector.ts";
import { Button } from "../../../components/controls/Button.tsx";
import { IconButton } from "../../../components/controls/IconButton.tsx";
import { FrostedBar } from "../../../components/frosted/FrostedBar.tsx";
import { SearchField } from "../../../components/frosted/SearchField.tsx";
import { EmptyState } from "../../../components/labels/EmptyState.tsx";
import { LoadingNote } from "../../../components/labels/LoadingNote.tsx";
import { PageName } from "../../../components/labels/PageName.tsx";
import { showToast } from "../../../components/overlay/showToast.ts";
import { useAimedAt } from "../../../components/pressable/useAimedAt.ts";
import { LazyRows } from "../../../components/rows/LazyRows.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { useAccount } from "../../../models/useAccount.ts";
import type { Pages } from "../../../navigation/Pages.ts";
import { useClosePage, usePageBack } from "../../../navigation/usePage.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import page from "../../../theme/page.module.css";
import { AudioResultRow } from "./AudioResultRow.tsx";
import { AudioSearch } from "./AudioSearch.ts";
import styles from "./AudioSearchView.module.css";

/** Before it is measured. */
const rowHeight = 80;

/** Finds music in all chats, to send it or to choose it. */
export function AudioSearchView({
  initialQuery = "",
  onSendAudio,
  onPickLocalAudio,
}: Pages["audioSearch"]["input"]) {
  const { l10n } = useL10n();
  const back = usePageBack();
  const close = useClosePage();
  const account = useAccount();
  const field = useRef<HTMLInputElement>(null);
  const [search] = useState(() => new AudioSearch(account));
  const [sending, setSending] = useState<ChatMessage>();
  const [scroller, setScroller] = useState<HTMLDivElement | null>(null);
  const query = useSelector(search, (model) => model.text);
  const results = useAimedAt(
    scroller,
    useSelector(search, (model) => model.items),
  );
  const progress = useSelector(search, (model) => model.state);
  useEffect(() => {
    const wanted = initialQuery.trim();
    // What is looked for from the start needs no keyboard when it is only to be chosen.
    if (wanted === "" || onSendAudio) field.current?.focus({ preventScroll: true });
    if (wanted !== "") {
      search.type(wanted);
      search.begin();
    }
    return () => search.dispose();
    // It is what the page opened with.
  }, [search]);

  useEffect(() => {
    if (progress === "failed") showToast("audioSearchFailed");
  }, [progress]);

  const choose = async (message: ChatMessage) => {
    const chatId = message.chatId!;
    if (!onSendAudio) return close({ chatId, message });
    if (sending) return;
    setSending(message);
    if (await onSendAudio(chatId, message)) close();
    else setSending(undefined);
  };
  const pickLocal = () => {
    close();
    void onPickLocalAudio?.();
  };

  const middle = results.length > 0 ? styles.end : styles.middle;
  let state: ReactNode = null;
  if (progress === "loading") {
    state = (
      <div className={middle}>
        <LoadingNote />
      </div>
    );
  } else if (progress === "failed") {
    state = (
      <div className={middle} role="alert">
        <EmptyState title="audioSearchFailed" icon="warningCircle" compact />
        <Button onTap={() => search.retry()}>{l10n("commonTryAgain")}</Button>
      </div>
    );
  }
  let pane = state ?? <EmptyState title="audioSearchNoResults" icon="musicNotes" />;
  if (query.trim() === "") {
    pane = <EmptyState title="audioSearchPlaceholder" icon="musicNotes" />;
  } else if (results.length > 0 && scroller) {
    pane = (
      <div className={styles.list}>
        <LazyRows
          scroller={scroller}
          label={l10n("audioSearchTelegramAudioTitle")}
          count={results.length}
          rowHeight={rowHeight}
          isMeasured
          keyAt={(index) => `${results[index]!.chatId} ${results[index]!.id}`}
          onNearEnd={() => search.loadMore()}
          loaded={results}
        >
          {(index) => (
            <AudioResultRow
              message={results[index]!}
              isSending={results[index] === sending}
              onChoose={() => void choose(results[index]!)}
            />
          )}
        </LazyRows>
        {state}
      </div>
    );
  }
  return (
    <div className={page.page}>
      <PageName>audioSearchTelegramAudioTitle</PageName>
      <FrostedBar className={page.top}>
        <div className={classNames(page.searchLine, styles.line)}>
          {back && <IconButton icon="back" label={l10n("commonBack")} onTap={back} />}
          <SearchField
            ref={field}
            className={styles.field}
            value={query}
            placeholder="audioSearchTelegramAudioTitle"
            onChange={(value) => search.type(value)}
            onSubmit={() => search.begin()}
          />
          {onPickLocalAudio && (
            <IconButton
              icon="folder"
              label={l10n("topicPostContentFile")}
              color="var(--brand)"
              onTap={pickLocal}
            />
          )}
        </div>
      </FrostedBar>
      <div ref={setScroller} className={styles.results}>
        {pane}
      </div>
    </div>
  );
}
