import { type MouseEvent, useRef } from "react";

/**
 * What the space beside a layer does: a tap or a right click there closes the layer. The end of the long press
 * that opened it also arrives there, or the second click of two, and counts for nothing.
 */
export function useOutsidePress(dismiss: () => void) {
  const hasBegun = useRef(false);
  return {
    onPointerDown: () => {
      hasBegun.current = true;
    },
    onClick: dismiss,
    onContextMenu(event: MouseEvent) {
      event.preventDefault();
      if (hasBegun.current) dismiss();
    },
  };
}
