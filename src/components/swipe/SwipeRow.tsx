import { type ReactNode, useEffect, useLayoutEffect, useRef, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { fillUnderWhite } from "../../theme/colors/fillUnderWhite.ts";
import text from "../../theme/text.module.css";
import { usePressGestures } from "../pressable/usePressGestures.ts";
import { useSidewaysPull } from "../pressable/useSidewaysPull.ts";
import type { SwipeActionItem } from "./SwipeActionItem.ts";
import styles from "./SwipeRow.module.css";
import { rubberBand, staysOpen, swipeActionWidth } from "./swipe.ts";

interface SwipeRowProps {
  /** From left to right. */
  actions: readonly SwipeActionItem[];
  isOpen: boolean;
  onOpenChange: (isOpen: boolean) => void;
  onTap: () => void;
  onMenu: (at: { clientX: number; clientY: number }) => void;
  children: ReactNode;
}

/** A row that can be pulled to the left, off the actions that lie behind it. */
export function SwipeRow({ actions, isOpen, onOpenChange, onTap, onMenu, children }: SwipeRowProps) {
  const { l10n } = useL10n();
  const width = actions.length * swipeActionWidth;
  const [offset, setOffset] = useState(0);
  const [moves, setMoves] = useState<"freely" | "by itself">("freely");
  // The actions stay while the row returns to its place.
  const [isUncovered, setUncovered] = useState(false);
  const cover = useRef<HTMLDivElement>(null);

  const glideTo = (target: number) => {
    setMoves("by itself");
    setOffset(target);
  };
  useEffect(() => {
    if (!isOpen) setOffset(0);
  }, [isOpen]);
  useLayoutEffect(() => {
    // A row that was pulled back to exactly where it was has no way left, so no transition ends.
    if (isUncovered && offset === 0 && cover.current!.getAnimations().length === 0) setUncovered(false);
  }, [isUncovered, offset]);

  const swipe = useSidewaysPull({
    onMove: (delta) => {
      setMoves("freely");
      setUncovered(true);
      setOffset((old) => rubberBand(old + delta, width));
    },
    onEnd: (velocity) => {
      const opens = staysOpen(offset, velocity, width);
      glideTo(opens ? -width : 0);
      if (opens !== isOpen) onOpenChange(opens);
    },
  });
  const press = usePressGestures({
    onTap: () => {
      if (offset === 0) return onTap();
      glideTo(0);
      onOpenChange(false);
    },
    onSecondaryTap: onMenu,
    onLongPress: onMenu,
  });
  const act = (action: SwipeActionItem) => {
    action.onTap();
    setMoves("freely");
    setOffset(0);
    setUncovered(false);
    onOpenChange(false);
  };

  return (
    <div className={styles.row} data-keeps-swipe={isOpen || undefined} {...swipe}>
      {isUncovered && (
        <div
          className={classNames(styles.actions, moves === "by itself" && styles.gliding)}
          // Rows may let shine through what lies behind them.
          style={{ clipPath: `inset(0 0 0 ${width + offset}px)` }}
          aria-hidden
        >
          {actions.map((action) => (
            <button
              key={action.labelKey}
              type="button"
              tabIndex={-1}
              className={classNames(styles.action, text.footnote)}
              style={{ width: swipeActionWidth, background: fillUnderWhite(action.color) }}
              onClick={() => act(action)}
            >
              {l10n(action.labelKey)}
            </button>
          ))}
        </div>
      )}
      <div
        ref={cover}
        className={classNames(styles.cover, moves === "by itself" && styles.gliding)}
        style={{ transform: offset === 0 ? undefined : `translateX(${offset}px)` }}
        onTransitionEnd={(event) =>
          event.target === event.currentTarget && offset === 0 && setUncovered(false)
        }
        {...press}
      >
        {children}
      </div>
    </div>
  );
}
