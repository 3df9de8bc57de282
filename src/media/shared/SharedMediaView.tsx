import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { Choices } from "../../components/controls/Choices.tsx";
import { SearchField } from "../../components/frosted/SearchField.tsx";
import { NavHeader } from "../../components/NavHeader.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import type { AnyKey } from "../../l10n/AppLocalizations.ts";
import { useTelegramText } from "../../l10n/useTelegramText.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { usePageModel, usePageState } from "../../navigation/usePage.ts";
import text from "../../theme/text.module.css";
import { MediaBody } from "./MediaBody.tsx";
import { SharedMedia } from "./SharedMedia.ts";
import styles from "./SharedMediaView.module.css";
import type { FileFilter } from "./shownItems.ts";
import { hasFileFilter, tabs } from "./tabs.ts";
import { SharedMediaContext, useSharedMedia } from "./useMediaActions.ts";

const filters = [
  ["all", "sharedMediaFilterAll"],
  ["downloaded", "sharedMediaFilterDownloaded"],
  ["notDownloaded", "sharedMediaFilterNotDownloaded"],
] as const satisfies readonly (readonly [FileFilter, string])[];

/** Everything of one kind that was sent in one chat or in all chats. */
export function SharedMediaView(props: Pages["sharedMedia"]["input"]) {
  const { titleKey, showsBack } = props;
  const texts = useTelegramText();
  return (
    <div className={styles.page}>
      <NavHeader title={texts(titleKey)} showBack={showsBack} />
      <Browser {...props} />
    </div>
  );
}

function Browser({ chatId, title, titleKey, initialTab, hideTabs = false }: Pages["sharedMedia"]["input"]) {
  const account = useAccount();
  const media = usePageModel("media", () => new SharedMedia({ account, chatId, title, tab: initialTab }));
  return (
    <SharedMediaContext value={media}>
      <Tools />
      {!hideTabs && <Tabs label={titleKey} />}
      <MediaBody />
    </SharedMediaContext>
  );
}

function Tools() {
  const media = useSharedMedia();
  const texts = useTelegramText();
  const [query, setQuery] = usePageState("query", "");
  const tab = useSelector(media, () => media.tab);
  const fileFilter = useSelector(media, () => media.fileFilter);
  const hint = tabs[tab]!.kind === "videos" ? "sharedMediaSearchVideosHint" : "sharedMediaSearchFilesHint";
  return (
    <div className={styles.tools}>
      <SearchField
        value={query}
        placeholder={hint}
        onChange={(next) => {
          setQuery(next);
          media.type(next);
        }}
      />
      {hasFileFilter(tab) && (
        <div className={styles.chips}>
          {filters.map(([filter, label]) => (
            <Pressable
              key={filter}
              className={classNames(styles.chip, text.footnote)}
              aria-pressed={filter === fileFilter}
              onTap={() => media.setFileFilter(filter)}
            >
              {texts(label)}
            </Pressable>
          ))}
        </div>
      )}
    </div>
  );
}

function Tabs({ label }: { label: AnyKey }) {
  const media = useSharedMedia();
  const texts = useTelegramText();
  const current = useSelector(media, () => media.tab);
  return (
    <Choices role="tablist" aria-label={texts(label)} className={styles.tabs}>
      {tabs.map(({ labelKey, kind }, tab) => (
        <Pressable
          key={kind}
          role="tab"
          aria-selected={tab === current}
          className={classNames(styles.tab, text.caption)}
          onTap={() => media.select(tab)}
        >
          {texts(labelKey)}
        </Pressable>
      ))}
    </Choices>
  );
}
