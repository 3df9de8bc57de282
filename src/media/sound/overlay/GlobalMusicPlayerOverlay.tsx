import { type KeyboardEvent, type ReactNode, useEffect, useRef, useState } from "react";
import { flushSync } from "react-dom";
import type { Point } from "../../../base/logicalPixels.ts";
import { useSelector } from "../../../base/useSelector.ts";
import { AppIcon } from "../../../components/icons/AppIcon.tsx";
import { useL10n } from "../../../l10n/useL10n.ts";
import { useModels } from "../../../models/useModels.ts";
import { useLogicalSize } from "../../../theme/root/LogicalScreen.ts";
import { usePlayerDrag } from "../../usePlayerDrag.ts";
import styles from "./GlobalMusicPlayerOverlay.module.css";
import { MusicBar } from "./MusicBar.tsx";
import { MusicTab } from "./MusicTab.tsx";
import { pullPlayer, releasePlayer, tabRest } from "./playerDrag.ts";

const slideMs = 180;
/** How far an arrow key moves the player. */
const step = 48;

/**
 * The music player over all pages. While it lies at the lower edge the pages end above it, so that it never covers
 * where people write; pulled up, it floats.
 */
export function GlobalMusicPlayerOverlay({ children }: { children: ReactNode }) {
  const { music } = useModels();
  const [isRaised, setRaised] = useState(false);
  const height = useRef(0);
  const isBar = useSelector(music, (player) => player.current !== null && !player.collapsed);
  const isShown = useSelector(music, (player) => player.current !== null);
  return (
    <>
      <div className={styles.pages} data-shortened={(isBar && !isRaised) || undefined}>
        {children}
      </div>
      {isShown && <Player height={height} onRaise={setRaised} />}
    </>
  );
}

interface PlayerProps {
  /** Above the lower edge; outlives the player. */
  height: { current: number };
  onRaise: (isRaised: boolean) => void;
}

function Player({ height, onRaise }: PlayerProps) {
  const { l10n } = useL10n();
  const { music } = useModels();
  const size = useLogicalSize();
  const track = useSelector(music, (player) => player.current);
  const isTab = useSelector(music, (player) => player.collapsed);
  const element = useRef<HTMLElement>(null);
  const position = useRef<Point>({ x: 0, y: height.current });

  // Written to the element itself: while it moves, nothing is drawn anew.
  const show = (next: Point, state?: "dragged" | "closing") => {
    position.current = next;
    height.current = next.y;
    onRaise(next.y > 0);
    const { style, dataset } = element.current!;
    style.setProperty("--x", `${next.x}px`);
    style.setProperty("--y", `${next.y}px`);
    style.setProperty("--closing", String(Math.min(1, Math.max(0, (-2 * next.x) / size.width))));
    dataset.state = state ?? "";
  };
  const move = (by: Point) => pullPlayer(position.current, by, size, isTab);
  // A window that got smaller would leave the player outside.
  useEffect(() => show(move({ x: 0, y: 0 })), [size]);
  const slideOut = (x: number, end: () => void) => {
    show({ ...position.current, x }, x < 0 ? "closing" : undefined);
    setTimeout(() => {
      if (!element.current) return;
      end();
      if (element.current) show({ ...position.current, x: 0 });
    }, slideMs);
  };
  const release = (speed: number) => {
    const { width } = size;
    const outcome = releasePlayer(position.current, speed, width, isTab);
    if (outcome === "close") slideOut(-width, () => music.closeWidget());
    else if (outcome === "collapse") slideOut(width - 60, () => music.collapse());
    else {
      show({ ...position.current, x: 0 });
      if (outcome === "expand") music.expand();
    }
  };
  const drag = usePlayerDrag({ onDrag: (by) => show(move(by), "dragged"), onRelease: release });
  /** The keyboard stays in the player, whose buttons are others then. */
  const change = (run: () => void) => {
    flushSync(run);
    element.current?.querySelector("button")?.focus();
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key === "ArrowUp") show(move({ x: 0, y: -step }));
    else if (event.key === "ArrowDown") show(move({ x: 0, y: step }));
    else if (event.key === "ArrowRight" && !isTab) change(() => music.collapse());
    else if (event.key === "ArrowLeft" && isTab) change(() => music.expand());
    else return;
    event.preventDefault();
  };
  return (
    <section
      ref={element}
      className={styles.player}
      style={{ "--y": `${height.current}px`, "--tab-rest": `${tabRest}px` } as object}
      aria-label={l10n("profileDetailMusic")}
      data-tab={isTab || undefined}
      onKeyDown={onKeyDown}
    >
      {!isTab && (
        <div className={styles.bin}>
          <AppIcon icon="trash" size={22} />
        </div>
      )}
      <div className={styles.surface} {...drag}>
        {isTab ? <MusicTab /> : track && <MusicBar track={track} />}
      </div>
    </section>
  );
}
