import { type RefObject, useEffect, useRef } from "react";
import { scaleOf } from "../../base/logicalPixels.ts";
import { prefersStillness } from "../../base/prefersStillness.ts";

/** In layout pixels each second: a flick this fast closes the sheet, however short it is. */
const flickSpeed = 700;

/** Lets a finger pull the sheet down: far enough, or fast enough, and it closes. One that may not close springs back. */
export function useSheetDrag(
  sheet: RefObject<HTMLElement | null>,
  isEnabled: boolean,
  onClose: () => boolean,
): void {
  const close = useRef(onClose);
  close.current = onClose;

  useEffect(() => {
    const element = sheet.current;
    if (!element || !isEnabled) return;
    let start: { y: number; scale: number } | null = null;
    let isDragging = false;
    let offset = 0;
    let speed = 0;
    let lastAt = 0;

    const onStart = (event: TouchEvent) => {
      isDragging = false;
      offset = 0;
      speed = 0;
      start = null;
      const touch = event.touches[0];
      if (event.touches.length !== 1 || !touch || isForContent(event.target as Element, element)) return;
      start = { y: touch.clientY, scale: scaleOf(element) };
      lastAt = event.timeStamp;
    };
    const onMove = (event: TouchEvent) => {
      const touch = event.touches[0];
      if (!start || !touch) return;
      const next = Math.max(0, (touch.clientY - start.y) / start.scale);
      // Upwards it is the content's own scrolling. A finger that rested may have opened a menu over the sheet.
      if (!isDragging && (next === 0 || element.closest("[inert]"))) {
        start = null;
        return;
      }
      isDragging = true;
      if (event.cancelable) event.preventDefault();
      const elapsed = Math.max(1, event.timeStamp - lastAt);
      speed = ((next - offset) / elapsed) * 1000;
      lastAt = event.timeStamp;
      offset = next;
      element.style.transform = `translateY(${offset}px)`;
    };
    const onEnd = (event: TouchEvent) => {
      if (!isDragging) return;
      isDragging = false;
      start = null;
      // A finger that rested before it left had no speed.
      const isFlick = speed > flickSpeed && event.timeStamp - lastAt < 80;
      const isPulledDown = event.type === "touchend" && (isFlick || offset > element.offsetHeight / 2);
      if (isPulledDown && close.current()) return;
      element.style.transform = "";
      element.animate([{ transform: `translateY(${offset}px)` }, { transform: "none" }], {
        duration: prefersStillness().matches ? 0 : 200,
        easing: "cubic-bezier(0.215, 0.61, 0.355, 1)",
      });
    };

    element.addEventListener("touchstart", onStart, { passive: true });
    element.addEventListener("touchmove", onMove, { passive: false });
    element.addEventListener("touchend", onEnd);
    element.addEventListener("touchcancel", onEnd);
    return () => {
      element.removeEventListener("touchstart", onStart);
      element.removeEventListener("touchmove", onMove);
      element.removeEventListener("touchend", onEnd);
      element.removeEventListener("touchcancel", onEnd);
    };
  }, [sheet, isEnabled]);
}

/** Something between the finger and the sheet would still scroll back up, or follows the finger by itself. */
function isForContent(from: Element, sheet: Element): boolean {
  for (let element: Element | null = from; element; element = element.parentElement) {
    if (element.scrollTop > 0) return true;
    if (element === sheet) return false;
    if (getComputedStyle(element).touchAction === "none") return true;
  }
  return false;
}
