/*
 * Draws the row of tabs and passes what people do with it back to the main view's state. `TabBar`
 * reads the visible tabs, the selected one and the unread count through `useSelector`, and holds
 * no state of its own: a tap calls `state.select`, and the bar changes once that state has
 * changed. `TabLabel` draws a single tab from its props, with a pill behind the selected one and a
 * badge where the count is above zero.
 */
import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { UnreadBadge } from "../../components/badge/UnreadBadge.tsx";
import { FrostedFloatingBar } from "../../components/frosted/FrostedFloatingBar.tsx";
import { FrostedPill } from "../../components/frosted/FrostedPill.tsx";
import { AppIcon } from "../../components/icons/AppIcon.tsx";
import { Hoverable } from "../../components/pressable/Hoverable.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useModels } from "../../models/useModels.ts";
import text from "../../theme/text.module.css";
import type { MainViewState } from "./MainViewState.ts";
import styles from "./TabBar.module.css";
import { type MainTabItem, messagesTab } from "./tabs.ts";

/** Chooses the tab. On tablets it stands inside the sidebar. */
export function TabBar({ state, isInSidebar = false }: { state: MainViewState; isInSidebar?: boolean }) {
  const visible = useSelector(state, (main) => main.visibleTabs);
  const selected = useSelector(state, (main) => main.selectedTab);
  // One number for the whole bar. Further down only the tab with the id `messagesTab` receives it,
  // and the others get 0, which draws no badge.
  const count = useSelector(useModels().badge, (badge) => badge.value);
  return (
    <FrostedFloatingBar
      blur={isInSidebar ? "regular" : "thick"}
      height={52}
      outerPadding={isInSidebar ? "0 8px 8px" : undefined}
    >
      <nav className={styles.items}>
        {visible.map((tab) => (
          <Hoverable
            key={tab.id}
            className={styles.item}
            cornerRadius={24}
            aria-pressed={tab === selected}
            onTap={() => state.select(tab)}
          >
            <TabLabel
              tab={tab}
              isSelected={tab === selected}
              count={tab.id === messagesTab ? count : 0}
              onDismiss={() => state.chatList.markAllRead()}
            />
          </Hoverable>
        ))}
      </nav>
    </FrostedFloatingBar>
  );
}

/**
 * `count` must be 0 for a tab without a badge. `onDismiss` reaches the badge only, so a label
 * without one never calls it.
 */
interface TabLabelProps {
  tab: MainTabItem;
  isSelected: boolean;
  count: number;
  onDismiss: () => void;
}

function TabLabel({ tab, isSelected, count, onDismiss }: TabLabelProps) {
  const { l10n } = useL10n();
  // Built once for both cases below, so that icon and name can't differ between a selected tab and
  // the others. Only the pill around them comes and goes.
  const content = (
    <>
      <span className={styles.icon}>
        <AppIcon icon={tab.icon} size={22} />
      </span>
      <span className={classNames(text.tiny, styles.name, text.oneLine)}>{l10n(tab.labelKey)}</span>
    </>
  );
  return (
    <span className={classNames(styles.label, isSelected && styles.selected)}>
      {isSelected ? (
        // Low enough for the bar with the largest text, and wide enough for its round ends not to cut the name.
        <FrostedPill direction="column" accent="var(--brand)" padding="2px 12px 3px">
          {content}
        </FrostedPill>
      ) : (
        content
      )}
      {count > 0 && (
        <span className={styles.badge}>
          <UnreadBadge count={count} onDismiss={onDismiss} />
        </span>
      )}
    </span>
  );
}
