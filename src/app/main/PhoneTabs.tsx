/*
 * Lays out the main view for phones: the selected tab comes from MainViewState, LazyTabStack
 * decides which tabs are mounted, and each of those gets a NavigatorView over its own stack.
 */
import { useSelector } from "../../base/useSelector.ts";
import { ChatListView } from "../../chats/list/ChatListView.tsx";
import { NavigatorView } from "../../navigation/NavigatorView.tsx";
import { LazyTabStack } from "./LazyTabStack.tsx";
import type { MainViewState } from "./MainViewState.ts";
import styles from "./PhoneTabs.module.css";
import { TabBar } from "./TabBar.tsx";
import { type MainTabItem, messagesTab } from "./tabs.ts";

/** One stack of pages for each tab. The tab bar lies over the first page only. */
export function PhoneTabs({ state }: { state: MainViewState }) {
  const selected = useSelector(state, (main) => main.selectedTab);
  // Follows the stack of the selected tab only, so switching tabs shows or covers the bar
  // according to the pages open there.
  const isCovered = useSelector(state.stackOf(selected.id), (stack) => stack.canPop);
  return (
    <div className={styles.phone}>
      <main className={styles.pages}>
        <LazyTabStack state={state}>
          {(tab) => (
            <NavigatorView navigator={state.stackOf(tab.id)}>
              <div className={styles.first}>
                <TabPage tab={tab} state={state} />
              </div>
            </NavigatorView>
          )}
        </LazyTabStack>
      </main>
      <div className={styles.bar} inert={isCovered} data-covered={isCovered || undefined}>
        <TabBar state={state} />
      </div>
    </div>
  );
}

function TabPage({ tab, state }: { tab: MainTabItem; state: MainViewState }) {
  // The chat list takes its controller from the state, because select() uses the same one to
  // scroll it on a tap.
  if (tab.id === messagesTab)
    return <ChatListView controller={state.chatList} onDeleted={state.closeDeleted} />;
  // A tab without a page of its own draws nothing.
  return tab.Page && <tab.Page />;
}
