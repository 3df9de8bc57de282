import { type TouchEvent, useRef } from "react";
import { BackSwipe } from "./BackSwipe.ts";

/**
 * Handlers that go back when a finger swipes the page to the right. They follow touches, which go on
 * while the browser scrolls; the mouse selects text that way.
 */
export function useBackSwipe(onBack: (() => void) | null) {
  const swipe = useRef<BackSwipe | null>(null);
  const pointOf = (event: TouchEvent) => {
    const { clientX: x, clientY: y } = event.changedTouches[0]!;
    return { x, y, time: event.timeStamp };
  };
  if (!onBack) return {};
  return {
    onTouchStart(event: TouchEvent<HTMLElement>) {
      const isFree = event.touches.length === 1 && !isTaken(event.target as Element, event.currentTarget);
      swipe.current = isFree ? new BackSwipe(pointOf(event)) : null;
    },
    onTouchMove(event: TouchEvent) {
      swipe.current?.move(pointOf(event));
    },
    onTouchEnd(event: TouchEvent) {
      const isBack = swipe.current?.isBack ?? false;
      swipe.current = null;
      if (!isBack) return;
      // A page may hold a stack of its own: only the innermost page closes.
      event.stopPropagation();
      onBack();
    },
    onTouchCancel() {
      swipe.current = null;
    },
  };
}

/** Something between the finger and the page does things with sideways movements itself. */
function isTaken(from: Element, page: Element): boolean {
  for (let element: Element | null = from; element && element !== page; element = element.parentElement) {
    if (element.matches('input[type="range"], [data-keeps-swipe]') || element.scrollLeft > 0) return true;
    if (getComputedStyle(element).touchAction === "none") return true;
  }
  return false;
}
