import { type PointerEvent as ReactPointerEvent, useEffect, useRef } from "react";
import { type Point, scaleOf } from "../../../base/logicalPixels.ts";

/** A pointer that moved less than this tapped. */
const slack = 6;

interface PlayerDragActions {
  onDrag: (by: Point) => void;
  /** With the pointer's speed to the right, in layout pixels a second. */
  onRelease: (speed: number) => void;
}

/** Event handlers that report how a pointer pulls the element, and let taps through. */
export function usePlayerDrag(actions: PlayerDragActions) {
  const latest = useRef(actions);
  latest.current = actions;
  const stop = useRef<AbortController | null>(null);
  const endsWithClick = useRef(false);
  useEffect(() => () => stop.current?.abort(), []);
  return {
    onPointerDown({
      button,
      pointerId,
      clientX,
      clientY,
      timeStamp,
      currentTarget,
    }: ReactPointerEvent<HTMLElement>) {
      endsWithClick.current = false;
      if (button !== 0) return;
      stop.current?.abort();
      const following = new AbortController();
      stop.current = following;
      const scale = scaleOf(currentTarget);
      let at = { x: clientX, y: clientY };
      let time = timeStamp;
      let speed = 0;
      const move = (event: PointerEvent) => {
        if (event.pointerId !== pointerId) return;
        const by = { x: (event.clientX - at.x) / scale, y: (event.clientY - at.y) / scale };
        if (!endsWithClick.current && Math.hypot(by.x, by.y) < slack) return;
        endsWithClick.current = true;
        speed = (by.x / Math.max(1, event.timeStamp - time)) * 1000;
        at = { x: event.clientX, y: event.clientY };
        time = event.timeStamp;
        latest.current.onDrag(by);
      };
      const end = (event: PointerEvent) => {
        if (event.pointerId !== pointerId) return;
        following.abort();
        // A pointer that rested before it let go had no speed.
        if (endsWithClick.current) latest.current.onRelease(event.timeStamp - time > 100 ? 0 : speed);
      };
      // The bar is low: a quick pointer has left it by its first movement.
      const { signal } = following;
      window.addEventListener("pointermove", move, { signal });
      window.addEventListener("pointerup", end, { signal });
      window.addEventListener("pointercancel", end, { signal });
    },
    onClickCapture(event: { stopPropagation: () => void }) {
      if (endsWithClick.current) event.stopPropagation();
      endsWithClick.current = false;
    },
  };
}
