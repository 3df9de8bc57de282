/*
 * Mounts the tabs of the main view lazily: a ref remembers which ones have been drawn, is brought
 * up to date during each render, and then filters the visible tabs.
 */
import { type ReactNode, useRef } from "react";
import { useSelector } from "../../base/useSelector.ts";
import styles from "./LazyTabStack.module.css";
import type { MainViewState } from "./MainViewState.ts";
import type { MainTabItem } from "./tabs.ts";

/** Draws each tab from the first time it is selected on; it keeps its state while others are shown. */
export function LazyTabStack(props: { state: MainViewState; children: (tab: MainTabItem) => ReactNode }) {
  const { state, children } = props;
  const selected = useSelector(state, (main) => main.selectedTab);
  const visible = useSelector(state, (main) => main.visibleTabs);
  const drawn = useRef(new Set<MainTabItem>());
  // A tab that is hidden unmounts and loses its place here, so once visible again it waits for its
  // next selection.
  for (const tab of drawn.current) if (!visible.includes(tab)) drawn.current.delete(tab);
  // Has to happen before the filter below, or a newly selected tab would be missing from this
  // render.
  drawn.current.add(selected);
  return (
    <div className={styles.stack}>
      {visible
        .filter((tab) => drawn.current.has(tab))
        .map((tab) => (
          <div
            key={tab.id}
            className={styles.tab}
            data-hidden={tab !== selected || undefined}
            inert={tab !== selected}
          >
            {children(tab)}
          </div>
        ))}
    </div>
  );
}
