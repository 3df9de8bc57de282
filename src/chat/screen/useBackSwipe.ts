import { type PointerEvent, useRef } from "react";
import { BackSwipe } from "./BackSwipe.ts";

/** Handlers that close the screen when a finger swipes it to the right. The mouse selects text that way. */
export function useBackSwipe(onBack: (() => void) | undefined) {
  const swipe = useRef<{ readonly id: number; readonly course: BackSwipe } | null>(null);
  const pointOf = ({ clientX: x, clientY: y, timeStamp: time }: PointerEvent) => ({ x, y, time });
  const end = (event: PointerEvent) => {
    if (swipe.current?.id !== event.pointerId) return;
    const { isBack } = swipe.current.course;
    swipe.current = null;
    if (isBack) onBack?.();
  };
  return {
    onPointerDown(event: PointerEvent) {
      if (event.pointerType === "mouse" || !event.isPrimary) return;
      swipe.current = { id: event.pointerId, course: new BackSwipe(pointOf(event)) };
    },
    onPointerMove(event: PointerEvent) {
      if (swipe.current?.id === event.pointerId) swipe.current.course.move(pointOf(event));
    },
    onPointerUp: end,
    onPointerCancel: end,
  };
}
