import { type Ref, useEffect, useRef, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { Choices } from "../../components/controls/Choices.tsx";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { FrostedBar } from "../../components/frosted/FrostedBar.tsx";
import { FrostedCard } from "../../components/frosted/FrostedCard.tsx";
import { IconGrid } from "../../components/IconGrid.tsx";
import { AppIcon, type AppIconName } from "../../components/icons/AppIcon.tsx";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { LoadingNote } from "../../components/labels/LoadingNote.tsx";
import { PageName } from "../../components/labels/PageName.tsx";
import { Pressable } from "../../components/pressable/Pressable.tsx";
import { RowSearch } from "../../components/rows/RowSearch.tsx";
import { type RowKeys, VirtualRows } from "../../components/rows/VirtualRows.tsx";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { ChatTarget } from "../../navigation/Pages.ts";
import { useNavigator, usePageBack } from "../../navigation/usePage.ts";
import page from "../../theme/page.module.css";
import text from "../../theme/text.module.css";
import { useTheme } from "../../theme/useTheme.ts";
import { ChatWallpaperLayer } from "../../theme/wallpaper/ChatWallpaperLayer.tsx";
import { ContactRow, contactRowHeight } from "../ContactRow.tsx";
import { AddPeopleSearch, type SearchedKind } from "./AddPeopleSearch.ts";
import styles from "./AddPeopleView.module.css";

const kinds: Record<SearchedKind, { label: TextKey; hint: TextKey; none: TextKey }> = {
  people: {
    label: "addPeopleFindPeople",
    hint: "addPeopleUsernameOrPhonePlaceholder",
    none: "addPeopleNoUsersFound",
  },
  groups: {
    label: "addPeopleFindGroups",
    hint: "addPeopleGroupNameOrLinkPlaceholder",
    none: "addPeopleNoGroupsOrChannelsFound",
  },
};

/** Finds people, groups and channels that the user doesn't know yet, and leads to making new ones. */
export function AddPeopleView({ onOpenChat }: { onOpenChat?: (chat: ChatTarget) => void }) {
  const account = useAccount();
  const wallpaperId = useTheme((theme) => theme.chatWallpaperId);
  const [search] = useState(() => new AddPeopleSearch(account));
  useEffect(() => () => search.dispose(), [search]);
  const { kind, value, isIdle } = useSelector(
    search,
    () => ({ kind: search.kind, value: search.text, isIdle: search.query === "" }),
    shallowEqual,
  );
  const keys = useRef<RowKeys>(null);
  return (
    <ChatWallpaperLayer wallpaperId={wallpaperId}>
      <PageName>chatListAddFriendOrGroup</PageName>
      <Header kind={kind} onChange={(next) => search.setKind(next)} />
      <RowSearch
        keys={keys}
        value={value}
        placeholder={kinds[kind].hint}
        onChange={(next) => search.setText(next)}
      />
      {isIdle ? <Creations /> : <Hits search={search} keys={keys} onOpenChat={onOpenChat} />}
    </ChatWallpaperLayer>
  );
}

function Header({ kind, onChange }: { kind: SearchedKind; onChange: (kind: SearchedKind) => void }) {
  const { l10n } = useL10n();
  const back = usePageBack();
  return (
    <FrostedBar className={page.top}>
      <div className={styles.header}>
        {back && <IconButton icon="back" label={l10n("commonBack")} onTap={back} />}
        <Choices role="tablist" aria-label={l10n("chatListAddFriendOrGroup")} className={styles.switch}>
          {(Object.keys(kinds) as SearchedKind[]).map((each) => (
            <Pressable
              key={each}
              role="tab"
              aria-selected={each === kind}
              className={classNames(styles.segment, text.callout)}
              onTap={() => onChange(each)}
            >
              {l10n(kinds[each].label)}
            </Pressable>
          ))}
        </Choices>
      </div>
    </FrostedBar>
  );
}

function Creations() {
  const navigator = useNavigator();
  return (
    <FrostedCard outerPadding="4px 0" className={styles.creations}>
      <IconGrid columns={3}>
        <Creation
          icon="groupSolid"
          label="chatListCreateGroup"
          onTap={() => void navigator.push("createGroup", {})}
        />
        <Creation
          icon="channelSolid"
          label="chatListCreateChannel"
          onTap={() => void navigator.push("createChannel", {})}
        />
      </IconGrid>
    </FrostedCard>
  );
}

function Creation({ icon, label, onTap }: { icon: AppIconName; label: TextKey; onTap: () => void }) {
  const { l10n } = useL10n();
  return (
    <Pressable className={styles.creation} onTap={onTap}>
      <span className={styles.sign}>
        <AppIcon icon={icon} size={24} />
      </span>
      <span className={text.caption}>{l10n(label)}</span>
    </Pressable>
  );
}

interface HitsProps {
  search: AddPeopleSearch;
  keys: Ref<RowKeys>;
  onOpenChat?: (chat: ChatTarget) => void;
}

function Hits({ search, keys, onOpenChat }: HitsProps) {
  const { l10n } = useL10n();
  const { people } = useAccount();
  const navigator = useNavigator();
  const [scroller, setScroller] = useState<HTMLDivElement | null>(null);
  const { kind, hits, isSearching, hasFailed } = useSelector(
    search,
    () => ({
      kind: search.kind,
      hits: search.hits,
      isSearching: search.isSearching,
      hasFailed: search.hasFailed,
    }),
    shallowEqual,
  );
  const open = (id: number) => {
    const name = people.nameOf(id);
    if (id > 0) void navigator.push("profile", { userId: id, name });
    else if (onOpenChat) onOpenChat({ chatId: id, title: name });
    else void navigator.push("chat", { chatId: id, title: name });
  };
  if (hits.length === 0) {
    let state = <EmptyState title={kinds[kind].none} icon="search" />;
    if (isSearching) state = <LoadingNote />;
    else if (hasFailed) state = <LoadFailure error={search.error} onRetry={() => search.retry()} />;
    return <div className={styles.state}>{state}</div>;
  }
  return (
    <div ref={setScroller} className={styles.scroller} aria-busy={isSearching}>
      <VirtualRows
        ref={keys}
        scroller={scroller}
        count={hits.length}
        rowHeight={contactRowHeight}
        label={l10n(kinds[kind].label)}
        keyAt={(index) => hits[index]!}
        onOpen={(index) => open(hits[index]!)}
      >
        {(index) => <ContactRow id={hits[index]!} isFound onOpen={() => open(hits[index]!)} />}
      </VirtualRows>
    </div>
  );
}
