import { useEffect, useState } from "react";
import { classNames } from "../base/classNames.ts";
import { useLength } from "../base/useLength.ts";
import { shallowEqual, useSelector } from "../base/useSelector.ts";
import { Choices } from "../components/controls/Choices.tsx";
import { IconButton } from "../components/controls/IconButton.tsx";
import { ProgressRing } from "../components/controls/ProgressRing.tsx";
import { FrostedBar } from "../components/frosted/FrostedBar.tsx";
import { FrostedSurface } from "../components/frosted/FrostedSurface.tsx";
import { SearchPill } from "../components/frosted/SearchPill.tsx";
import { EmptyState } from "../components/labels/EmptyState.tsx";
import { LoadFailure } from "../components/labels/LoadFailure.tsx";
import { Pressable } from "../components/pressable/Pressable.tsx";
import { VirtualRows } from "../components/rows/VirtualRows.tsx";
import { TabHeader } from "../components/TabHeader.tsx";
import { useL10n } from "../l10n/useL10n.ts";
import { useAccount } from "../models/useAccount.ts";
import { type PageRef, pageRef } from "../navigation/Pages.ts";
import { useNavigator } from "../navigation/usePage.ts";
import text from "../theme/text.module.css";
import { useTheme } from "../theme/useTheme.ts";
import { ChatWallpaperLayer } from "../theme/wallpaper/ChatWallpaperLayer.tsx";
import { ContactRow, contactRowHeight } from "./ContactRow.tsx";
import { type ContactsTab, contactsTabs } from "./ContactsTab.ts";
import styles from "./ContactsView.module.css";
import { ContactsViewModel } from "./ContactsViewModel.ts";

/** The tab with everybody whom the user knows, and the groups, channels and bots. */
export function ContactsView({ onOpenPage }: { onOpenPage?: (page: PageRef) => void }) {
  const { l10n } = useL10n();
  const account = useAccount();
  const navigator = useNavigator();
  const wallpaperId = useTheme((theme) => theme.chatWallpaperId);
  const [model] = useState(() => new ContactsViewModel(account));
  const [tab, setTab] = useState<ContactsTab>("friends");
  const [scroller, setScroller] = useState<HTMLDivElement | null>(null);
  const [head, setHead] = useState<HTMLDivElement | null>(null);
  const spaceAbove = useLength(head, "clientHeight");
  useEffect(() => {
    const connection = model.connect();
    return () => connection.dispose();
  }, [model]);
  useEffect(() => model.load(tab), [model, tab]);
  const { ids, isLoading, hasFailed } = useSelector(
    model,
    () => ({
      ids: model.ids(tab),
      isLoading: model.isLoading(tab),
      hasFailed: model.hasFailed(tab),
    }),
    shallowEqual,
  );

  const open = (id: number) => {
    const page = pageFor(id, account.people.nameOf(id), onOpenPage !== undefined);
    if (onOpenPage) onOpenPage(page);
    else void navigator.open(page);
  };
  const { label, icon, empty } = contactsTabs[tab];
  let pane = <EmptyState title={empty} icon={icon} compact />;
  if (isLoading) pane = <ProgressRing />;
  else if (hasFailed) pane = <LoadFailure error={model.error(tab)} onRetry={() => model.load(tab)} />;
  return (
    <ChatWallpaperLayer wallpaperId={wallpaperId}>
      <TabHeader
        title="tabContacts"
        trailing={
          <IconButton
            icon="personAdd"
            label={l10n("chatListAddFriendOrGroup")}
            onTap={() => void navigator.push("addPeople", {})}
          />
        }
      />
      <div ref={setScroller} className={styles.scroller}>
        <div ref={setHead} className={styles.head}>
          <SearchPill />
          <FrostedBar className={styles.tabs}>
            <Choices role="tablist" aria-label={l10n("tabContacts")} className={styles.tabLine}>
              {(Object.keys(contactsTabs) as ContactsTab[]).map((each) => (
                <Pressable
                  key={each}
                  role="tab"
                  aria-selected={each === tab}
                  className={classNames(styles.tab, text.callout)}
                  onTap={() => setTab(each)}
                >
                  {l10n(contactsTabs[each].label)}
                </Pressable>
              ))}
            </Choices>
          </FrostedBar>
        </div>
        <div className={styles.card}>
          {/* Not blurred: the wallpaper is soft by itself, and blurring behind thousands of rows takes most of a frame. */}
          <FrostedSurface cornerRadius={22} border shadow style={{ backdropFilter: "none" }}>
            {ids.length === 0 ? (
              <div className={styles.state}>{pane}</div>
            ) : (
              <VirtualRows
                key={tab}
                scroller={scroller}
                count={ids.length}
                rowHeight={contactRowHeight}
                spaceAbove={spaceAbove}
                label={l10n(label)}
                keyAt={(index) => ids[index]!}
                onOpen={(index) => open(ids[index]!)}
              >
                {(index) => (
                  <ContactRow
                    id={ids[index]!}
                    isLast={index === ids.length - 1}
                    onOpen={() => open(ids[index]!)}
                  />
                )}
              </VirtualRows>
            )}
          </FrostedSurface>
        </div>
      </div>
    </ChatWallpaperLayer>
  );
}

function pageFor(id: number, name: string, isBeside: boolean): PageRef {
  const showsBack = !isBeside;
  if (id > 0) return pageRef("profile", { userId: id, name, showsBack });
  return pageRef("chat", { chatId: id, title: name, showsBack, showHeaderBorder: !isBeside });
}
