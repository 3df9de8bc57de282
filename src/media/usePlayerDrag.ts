import { type PointerEvent as ReactPointerEvent, useEffect, useRef } from "react";
import { type Point, scaleOf } from "../base/logicalPixels.ts";
import { speedOf } from "./sound/overlay/playerDrag.ts";

/** A pointer that moved less than this tapped. */
const slack = 6;

interface PlayerDragActions {
  onDrag: (by: Point) => void;
  /** With the pointer's speed to the right, in layout pixels a second. */
  onRelease?: (speed: number) => void;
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
      let steps = [{ x: clientX / scale, time: timeStamp }];
      const move = (event: PointerEvent) => {
        if (event.pointerId !== pointerId) return;
        const by = { x: (event.clientX - at.x) / scale, y: (event.clientY - at.y) / scale };
        if (!endsWithClick.current && Math.hypot(by.x, by.y) < slack) return;
        endsWithClick.current = true;
        at = { x: event.clientX, y: event.clientY };
        steps = [...steps, { x: at.x / scale, time: event.timeStamp }].slice(-100);
        latest.current.onDrag(by);
      };
      const end = (event: PointerEvent) => {
        if (event.pointerId !== pointerId) return;
        following.abort();
        if (!endsWithClick.current) return;
        latest.current.onRelease?.(event.type === "pointerup" ? speedOf(steps, event.timeStamp) : 0);
        // A finger's drag ends without a click, and the next one may come from the keyboard.
        setTimeout(() => {
          endsWithClick.current = false;
        });
      };
      // A quick pointer has left the player by its first movement.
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
