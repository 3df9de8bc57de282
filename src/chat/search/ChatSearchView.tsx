import { type KeyboardEvent, useEffect, useRef } from "react";
import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { FrostedBar } from "../../components/frosted/FrostedBar.tsx";
import { SearchField } from "../../components/frosted/SearchField.tsx";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { PageName } from "../../components/labels/PageName.tsx";
import { PhotoAvatar } from "../../components/pictures/PhotoAvatar.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { PagedRows } from "../../components/rows/PagedRows.tsx";
import { DateText } from "../../l10n/DateText.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { useNavigator, usePageBack, usePageModel } from "../../navigation/usePage.ts";
import { useWriter } from "../../people/useWriter.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import { previewText } from "../../records/previewText.ts";
import page from "../../theme/page.module.css";
import text from "../../theme/text.module.css";
import { ChatSearch } from "./ChatSearch.ts";
import styles from "./ChatSearchView.module.css";

/** Of a result whose text has one line. */
const resultHeight = 60;

/** Finds messages of one chat by their text. */
export function ChatSearchView({ chatId, topicId, title }: Pages["chatSearch"]["input"]) {
  const { l10n } = useL10n();
  const account = useAccount();
  const navigator = useNavigator();
  const back = usePageBack();
  const field = useRef<HTMLInputElement>(null);
  const search = usePageModel("search", () => new ChatSearch(account, chatId, topicId));
  useEffect(() => field.current?.focus({ preventScroll: true }), []);
  const query = useSelector(search, (model) => model.text);
  const open = (message: ChatMessage) =>
    // It may have been said before the group became another one.
    void navigator.push("chat", {
      chatId: message.chatId ?? chatId,
      topicId,
      title,
      messageId: message.id,
    });
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keys are those of the field and the results
    <div className={page.page} onKeyDown={walkWithArrows}>
      <PageName>chatSearchHistoryTitle</PageName>
      <FrostedBar className={classNames(page.searchLine, styles.header)}>
        {back && <IconButton icon="back" label={l10n("commonBack")} onTap={back} />}
        <SearchField
          ref={field}
          className={styles.field}
          value={query}
          placeholder="chatSearchHistoryTitle"
          onChange={(value) => search.type(value)}
          onSubmit={() => !search.isStale && search.items[0] && open(search.items[0])}
        />
      </FrostedBar>
      <Results search={search} title={title} open={open} />
    </div>
  );
}

/** From the field into the results, from one to the next, and back. */
function walkWithArrows(event: KeyboardEvent<HTMLElement>): void {
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key];
  if (!step) return;
  const stops = [...event.currentTarget.querySelectorAll<HTMLElement>("input, li > button")];
  const next = stops[stops.indexOf(event.target as HTMLElement) + step];
  if (!next) return;
  event.preventDefault();
  next.focus();
}

interface ResultsProps {
  search: ChatSearch;
  title: string;
  open: (message: ChatMessage) => void;
}

function Results({ search, title, open }: ResultsProps) {
  const { l10n } = useL10n();
  const isBlank = useSelector(search, (model) => model.text.trim() === "");
  if (isBlank)
    return (
      <div className={styles.blank}>
        <EmptyState icon="search" title="chatSearchMessagePlaceholder" />
      </div>
    );
  return (
    <PagedRows
      list={search}
      label={l10n("chatSearchHistoryTitle")}
      rowHeight={resultHeight}
      isMeasured
      keyOf={({ chatId, id }) => `${chatId}:${id}`}
      empty={<EmptyState icon="search" title="chatSearchNoMessagesFound" />}
    >
      {(message) => <Result message={message} title={title} onTap={() => open(message)} />}
    </PagedRows>
  );
}

function Result({ message, title, onTap }: { message: ChatMessage; title: string; onTap: () => void }) {
  const { name, photo } = useWriter(message, title);
  return (
    <Pressable className={styles.row} onTap={onTap}>
      <PhotoAvatar title={name} photo={photo} size={40} />
      <span className={text.lines}>
        <span className={styles.line}>
          <span dir="auto" className={classNames(text.body, text.oneLine, styles.name)}>
            {name}
          </span>
          <time className={text.caption}>{DateText.listLabel(message.date)}</time>
        </span>
        <span dir="auto" className={classNames(text.footnote, text.twoLines, text.toRead, styles.preview)}>
          {previewText(message)}
        </span>
      </span>
    </Pressable>
  );
}
