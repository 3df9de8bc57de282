import { type CSSProperties, type Ref, useRef } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { ChatListView } from "../../chats/list/ChatListView.tsx";
import { chatDisplayTitle } from "../../chats/model/chatDisplayTitle.ts";
import { Divider } from "../../components/Divider.tsx";
import { FrostedSurface } from "../../components/frosted/FrostedSurface.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useModels } from "../../models/useModels.ts";
import { NavigatorView, PageContent } from "../../navigation/NavigatorView.tsx";
import { useTheme } from "../../theme/useTheme.ts";
import { ChatWallpaperLayer } from "../../theme/wallpaper/ChatWallpaperLayer.tsx";
import { LazyTabStack } from "../main/LazyTabStack.tsx";
import type { MainViewState } from "../main/MainViewState.ts";
import { TabBar } from "../main/TabBar.tsx";
import { type MainTabItem, messagesTab } from "../main/tabs.ts";
import { EmptyPane } from "./EmptyPane.tsx";
import { SelectedChat } from "./SelectedChat.tsx";
import { clampSidebarWidth, readSidebarWidth, storeSidebarWidth } from "./sidebarWidth.ts";
import styles from "./TabletSplit.module.css";
import { usePaneFocus } from "./usePaneFocus.ts";

/** The tabs as a sidebar, and beside it what is open in the selected one. */
export function TabletSplit({ state }: { state: MainViewState }) {
  const { l10n } = useL10n();
  const { preferences } = useModels().platform;
  const wallpaperId = useTheme((theme) => theme.chatWallpaperId);
  const selected = useSelector(state, (main) => main.selectedTab);
  const split = useRef<HTMLDivElement>(null);
  const sidebar = useRef<HTMLDivElement>(null);
  const width = useRef(readSidebarWidth(preferences));
  const focus = usePaneFocus(state, selected);

  // Written to the element itself: neither pane is drawn anew while the border moves.
  const resize = (by: number) => {
    width.current = clampSidebarWidth(sidebar.current!.offsetWidth + by, split.current!.offsetWidth);
    split.current!.style.setProperty("--sidebar-width", `${width.current}px`);
  };
  return (
    <ChatWallpaperLayer wallpaperId={wallpaperId}>
      <div
        ref={split}
        className={styles.split}
        style={width.current ? ({ "--sidebar-width": `${width.current}px` } as CSSProperties) : undefined}
      >
        <FrostedSurface ref={sidebar} blur="thick" cornerRadius={28} border shadow className={styles.sidebar}>
          {/* biome-ignore lint/a11y/noStaticElementInteractions: it only notes what has the keyboard */}
          <div className={styles.tabs} onFocus={focus.remember}>
            <LazyTabStack state={state}>
              {(tab) => <SidebarPage tab={tab} state={state} onOpening={focus.enter} />}
            </LazyTabStack>
          </div>
          <TabBar state={state} isInSidebar />
        </FrostedSurface>
        <Divider
          label={l10n("sidebarWidth")}
          className={styles.divider}
          onDrag={resize}
          onDragEnd={() => storeSidebarWidth(preferences, width.current)}
        />
        <FrostedSurface blur="thin" cornerRadius={28} border shadow className={styles.detail}>
          <DetailPane tab={selected} state={state} ref={focus.main} />
        </FrostedSurface>
      </div>
    </ChatWallpaperLayer>
  );
}

interface DetailPaneProps {
  tab: MainTabItem;
  state: MainViewState;
  ref: Ref<HTMLElement>;
}

function DetailPane({ tab, state, ref }: DetailPaneProps) {
  const selection = useSelector(state, (main) => main.selection);
  // A topic has a name of its own, and a chat may get another one.
  const chatTitle = useSelector(useAccount().chats, (chats) => {
    const chat = selection && selection.topicId === undefined ? chats.find(selection.chatId) : undefined;
    return chat ? chatDisplayTitle(chat) : selection?.title;
  });
  return (
    <main
      ref={ref}
      className={styles.main}
      // Pages that lie over it say their own names.
      aria-label={tab.id === messagesTab ? chatTitle : undefined}
      tabIndex={-1}
    >
      <NavigatorView key={tab.id} navigator={state.detailOf(tab.id)}>
        <FirstDetail tab={tab} state={state} />
      </NavigatorView>
    </main>
  );
}

function FirstDetail({ tab, state }: { tab: MainTabItem; state: MainViewState }) {
  if (tab.id === messagesTab) return <SelectedChat state={state} />;
  return tab.detail ? <PageContent page={tab.detail} /> : <EmptyPane tab={tab} />;
}

interface SidebarPageProps {
  tab: MainTabItem;
  state: MainViewState;
  /** A chat is about to appear beside the list. */
  onOpening: () => void;
}

function SidebarPage({ tab, state, onOpening }: SidebarPageProps) {
  const selectedChatId = useSelector(state, (main) => main.openChat?.chatId);
  if (tab.id === messagesTab) {
    return (
      <ChatListView
        controller={state.chatList}
        selectedChatId={selectedChatId}
        onOpenChat={(chat) => {
          onOpening();
          state.openChatBeside(chat);
        }}
        onOpenPage={state.openMessagesPage}
        onDeleted={state.closeDeleted}
      />
    );
  }
  return tab.Page && <tab.Page onOpenPage={(page) => state.openPageBeside(tab.id, page)} />;
}
