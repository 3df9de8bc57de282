import { type MouseEvent, type PointerEvent, useEffect, useRef } from "react";

/** Where in the window it happened; menus open there. */
export interface PressPoint {
  readonly clientX: number;
  readonly clientY: number;
}

export interface PressActions {
  onTap?: () => void;
  /** A right click, or the menu key. */
  onSecondaryTap?: (at: PressPoint) => void;
  onLongPress?: (at: PressPoint) => void;
}

const longPressMs = 500;
/** A finger never rests quite still. */
const slackPx = 18;

/** Event handlers that tell a tap, a right click and a long press apart. */
export function usePressGestures({ onTap, onSecondaryTap, onLongPress }: PressActions) {
  const press = useRef<{ timer: number; at: PressPoint } | null>(null);
  // The click that ends a long press is not a tap.
  const wasLongPress = useRef(false);

  const cancel = () => {
    if (press.current) clearTimeout(press.current.timer);
    press.current = null;
  };
  useEffect(() => cancel, []);

  const fireLongPress = () => {
    if (!press.current) return;
    const { at } = press.current;
    cancel();
    wasLongPress.current = true;
    onLongPress?.(at);
  };

  return {
    onPointerDown(event: PointerEvent) {
      wasLongPress.current = false;
      cancel();
      if (!onLongPress || event.button !== 0) return;
      const at = { clientX: event.clientX, clientY: event.clientY };
      press.current = { at, timer: window.setTimeout(fireLongPress, longPressMs) };
    },
    onPointerMove(event: PointerEvent) {
      const start = press.current?.at;
      if (!start) return;
      if (Math.hypot(event.clientX - start.clientX, event.clientY - start.clientY) > slackPx) cancel();
    },
    onPointerUp: cancel,
    onPointerCancel: cancel,
    onPointerLeave: cancel,
    onClick() {
      if (wasLongPress.current) wasLongPress.current = false;
      else onTap?.();
    },
    onContextMenu(event: MouseEvent) {
      if (!onSecondaryTap && !onLongPress) return;
      event.preventDefault();
      const { pointerType } = event.nativeEvent as globalThis.PointerEvent;
      // The browser's own long press of a finger may come a little before ours.
      if (pointerType === "touch") fireLongPress();
      else if (onSecondaryTap) onSecondaryTap(event);
      // From the keyboard the menu key is the only way to what a long press offers.
      else if (pointerType !== "mouse") onLongPress?.(event);
    },
  };
}
