import { type MouseEvent, useRef } from "react";

/**
 * What the space beside a layer does: a tap or a right click there closes the layer. The end of the long press
 * that opened it also arrives there, and counts for nothing.
 */
export function useOutsidePress(dismiss: () => void) {
  const hasBegun = useRef(false);
  const end = () => {
    if (hasBegun.current) dismiss();
  };
  return {
    onPointerDown: () => {
      hasBegun.current = true;
    },
    onClick: end,
    onContextMenu(event: MouseEvent) {
      event.preventDefault();
      end();
    },
  };
}
