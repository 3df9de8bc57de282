/*
 * Draws a row of tabs that scrolls sideways and mounts only those in view, with two more beyond
 * each edge. The virtualizer works out places from one fixed width; the inner element is as wide
 * as all the tabs together, and each mounted tab is shifted to its start. The choice belongs to
 * the caller, which passes `selected` and reacts to `onTap`.
 */
import { useVirtualizer } from "@tanstack/react-virtual";
import { type ReactNode, useRef } from "react";
import { Pressable } from "../../../components/pressable/Pressable.tsx";
import { observeRect } from "../../../components/rows/observeRect.ts";
import styles from "./panels.module.css";

interface PanelTab {
  readonly key: string;
  readonly title: string;
  readonly picture: ReactNode;
  readonly onTap: () => void;
}

/**
 * In pixels. Tabs are placed by this number and not measured, so the stylesheet has to agree with
 * it.
 */
const tabWidth = 48;

/** The sets to choose from: some people have hundreds, so only those in view are in the document. */
export function TabStrip({ tabs, selected }: { tabs: readonly PanelTab[]; selected: string | undefined }) {
  const scroller = useRef<HTMLDivElement>(null);
  const strip = useVirtualizer({
    horizontal: true,
    count: tabs.length,
    getScrollElement: () => scroller.current,
    observeElementRect: observeRect,
    estimateSize: () => tabWidth,
    // Opens with two tabs to the left of the selected one: index 10 gives 8 * 48 = 384. Index 0 or
    // 1, or -1 when none is selected, gives 0.
    initialOffset: () => Math.max(0, tabs.findIndex(({ key }) => key === selected) - 2) * tabWidth,
    overscan: 2,
  });
  return (
    <div
      ref={scroller}
      className={styles.strip}
      data-keeps-swipe
      onWheel={({ deltaX, deltaY }) => {
        // Most mice have no wheel for sideways.
        if (deltaX === 0) scroller.current!.scrollLeft += deltaY;
      }}
    >
      <div className={styles.tabs} style={{ width: strip.getTotalSize() }}>
        {strip.getVirtualItems().map(({ index, start }) => {
          const { key, title, picture, onTap } = tabs[index]!;
          return (
            <Pressable
              key={key}
              className={styles.tab}
              label={title}
              tooltip={title}
              aria-pressed={key === selected}
              style={{ transform: `translateX(${start}px)` }}
              onTap={onTap}
            >
              <span className={styles.tabPicture}>{picture}</span>
            </Pressable>
          );
        })}
      </div>
    </div>
  );
}
