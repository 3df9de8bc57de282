import { type PointerEvent, useRef } from "react";
import { scaleOf } from "../../base/logicalPixels.ts";

/** A finger that moves this far sideways pulls; before that it may still scroll or tap. */
const slack = 10;
/** The speed is that of the last moment before the finger lets go. */
const velocityMs = 80;

interface Drag {
  readonly startX: number;
  readonly startY: number;
  readonly scale: number;
  isPull: boolean;
  lastX: number;
  samples: { readonly x: number; readonly at: number }[];
}

interface PullHandlers {
  onMove: (delta: number) => void;
  /** Not wanted is a pull that something else has ended, such as the lock. */
  onEnd: (velocity: number, isWanted: boolean) => void;
}

/** Event handlers that tell a sideways pull from taps and scrolling; distances are in layout pixels. */
export function useSidewaysPull({ onMove, onEnd }: PullHandlers) {
  const drag = useRef<Drag | null>(null);
  const wasPull = useRef(false);

  const end = (letGoAt?: number) => {
    const last = drag.current;
    drag.current = null;
    if (!last?.isPull) return;
    if (letGoAt === undefined) onEnd(0, false);
    else onEnd(velocityOf(last, letGoAt), true);
  };
  return {
    onPointerDown(event: PointerEvent<HTMLElement>) {
      wasPull.current = false;
      if (event.button !== 0 || !event.isPrimary) return;
      drag.current = {
        startX: event.clientX,
        startY: event.clientY,
        scale: scaleOf(event.currentTarget),
        isPull: false,
        lastX: event.clientX,
        samples: [],
      };
    },
    onPointerMove(event: PointerEvent<HTMLElement>) {
      // A mouse that left before it pulled may have let go elsewhere.
      if (event.buttons === 0) end();
      const now = drag.current;
      if (!now) return;
      if (!now.isPull) {
        const across = Math.abs(event.clientX - now.startX);
        const along = Math.abs(event.clientY - now.startY);
        if (along > slack && along > across) drag.current = null;
        if (across <= slack || along > across) return;
        now.isPull = true;
        wasPull.current = true;
        event.currentTarget.setPointerCapture(event.pointerId);
      }
      onMove((event.clientX - now.lastX) / now.scale);
      now.lastX = event.clientX;
      now.samples = [...now.samples, { x: event.clientX, at: event.timeStamp }].slice(-20);
    },
    onPointerUp: (event: PointerEvent) => end(event.timeStamp),
    onPointerCancel: () => end(),
    /** The click that ends a pull is not a tap. */
    onClickCapture(event: { stopPropagation: () => void }) {
      if (wasPull.current) event.stopPropagation();
      wasPull.current = false;
    },
  };
}

function velocityOf({ samples, scale }: Drag, now: number): number {
  const recent = samples.filter((sample) => now - sample.at <= velocityMs);
  const first = recent[0];
  const last = recent.at(-1);
  if (!first || !last || last.at === first.at) return 0;
  return ((last.x - first.x) / scale / (last.at - first.at)) * 1000;
}
