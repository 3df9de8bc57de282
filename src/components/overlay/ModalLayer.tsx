import { useId, useLayoutEffect, useRef, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { pointInside, type Rect, rectInside } from "../../base/logicalPixels.ts";
import { watchSize } from "../../base/watchSize.ts";
import { NavigatorView } from "../../navigation/NavigatorView.tsx";
import { brightnessAt } from "../../theme/colors/brightness.ts";
import { useLayerChange } from "../pressable/useLayerChange.ts";
import { giveBackFocus, keepTabInside, takeFocus } from "./focus.ts";
import { MediaRouteContext } from "./MediaRouteContext.ts";
import type { Modal } from "./Modal.ts";
import styles from "./OverlayHost.module.css";
import { popupPosition } from "./popup/popupPosition.ts";
import { useOutsidePress } from "./useOutsidePress.ts";
import { useSheetDrag } from "./useSheetDrag.ts";

interface ModalLayerProps {
  modal: Modal;
  isClosing: boolean;
  /** All input goes to the layer on top. */
  isOnTop: boolean;
  onGone: () => void;
}

export function ModalLayer({ modal, isClosing, isOnTop, onGone }: ModalLayerProps) {
  const layer = useRef<HTMLDivElement>(null);
  const frame = useRef<HTMLDivElement>(null);
  const titleId = useId();
  const { kind, options } = modal;
  const outside = useOutsidePress(() => modal.back());
  const isDraggable = kind === "sheet" && (options.isDraggable ?? true) && (options.isDismissible ?? true);
  useSheetDrag(frame, isDraggable, () => {
    modal.back();
    return modal.isClosing;
  });

  const { anchor } = options;
  // Menus of views that are always dark are dark, too.
  const [theme] = useState(() =>
    anchor instanceof Element && brightnessAt(anchor) === "dark" ? "dark" : undefined,
  );

  useLayerChange(!isClosing, !options.isUnasked);
  useLayoutEffect(() => {
    if (!anchor) return;
    const popup = frame.current!;
    const space = popup.parentElement!;
    let target = targetIn(space, anchor);
    const put = () => {
      // Where the window has another layout by now, what it opened from may be gone.
      if (!(anchor instanceof Element) || anchor.checkVisibility()) target = targetIn(space, anchor);
      putAt(popup, target);
    };
    put();
    // While it is open the window may be turned or zoomed, and its texts may change.
    const sizes = [popup, space].map((one) => watchSize(one, put));
    return () => {
      for (const one of sizes) one.dispose();
    };
  }, [anchor]);
  useLayoutEffect(() => {
    const title = frame.current!.querySelector("h1, h2");
    if (title) title.id = titleId;
    takeFocus(layer.current!, frame.current!);
  }, [titleId]);

  useLayoutEffect(() => {
    if (!isClosing) return;
    giveBackFocus(modal, layer.current!);
    let isWaiting = true;
    const movements = frame.current!.parentElement!.getAnimations({ subtree: true }).filter(hasEnd);
    void Promise.allSettled(movements.map((movement) => movement.finished)).then(() => isWaiting && onGone());
    return () => {
      isWaiting = false;
    };
  }, [isClosing]);

  return (
    <div
      ref={layer}
      className={styles.layer}
      data-modal={modal.key}
      inert={!isOnTop}
      // What fades away is only there to be seen.
      aria-hidden={isClosing || undefined}
      onKeyDown={keepTabInside}
    >
      <NavigatorView navigator={modal.navigator}>
        <div className={classNames(styles.layer, styles[kind], isClosing && styles.closing)}>
          <div className={styles.barrier} aria-hidden {...outside} />
          {/* biome-ignore lint/a11y/useAriaPropsSupportedByRole: dialogs have it, menus don't get it */}
          <div
            ref={frame}
            className={classNames(styles.frame, options.isTall && styles.tall)}
            data-theme={theme}
            role={options.role ?? "dialog"}
            aria-modal={options.role === "menu" ? undefined : true}
            aria-label={options.label}
            // Layers without a name are called by their title.
            aria-labelledby={options.label ? undefined : titleId}
            tabIndex={-1}
          >
            <MediaRouteContext value={kind === "route" ? () => modal.close() : null}>
              {modal.content}
            </MediaRouteContext>
          </div>
        </div>
      </NavigatorView>
    </div>
  );
}

function hasEnd(animation: Animation): boolean {
  return animation.effect?.getComputedTiming().endTime !== Number.POSITIVE_INFINITY;
}

function targetIn(space: HTMLElement, anchor: NonNullable<Modal["options"]["anchor"]>): Rect {
  return anchor instanceof Element
    ? rectInside(space, anchor)
    : { ...pointInside(space, anchor.clientX, anchor.clientY), width: 0, height: 0 };
}

function putAt(frame: HTMLElement, target: Rect): void {
  const space = frame.parentElement!;
  const popup = { width: frame.offsetWidth, height: frame.offsetHeight };
  const { x, y } = popupPosition(target, popup, { width: space.offsetWidth, height: space.offsetHeight });
  frame.style.left = `${x}px`;
  frame.style.top = `${y}px`;
  // It grows out of its anchor.
  frame.style.transformOrigin = `${target.x - x + target.width / 2}px ${y < target.y ? "100%" : "0"}`;
}
