import { type RefObject, useLayoutEffect, useRef } from "react";
import { scaleOf } from "../../../base/logicalPixels.ts";
import { useTheme } from "../../../theme/useTheme.ts";
import { useBubbleWidth } from "../BubbleWidth.ts";

const changed = new Set<HTMLElement>();

/**
 * Style sheets make a bubble as wide as can be once the time finds no room beside its text. This takes back
 * what the text doesn't need. Heights stay: every line breaks where it did.
 */
export function useSnugWidth(): RefObject<HTMLDivElement | null> {
  const bubble = useRef<HTMLDivElement>(null);
  // Another width of the rows breaks the lines anew.
  useBubbleWidth();
  useLayoutEffect(() => fit(bubble.current!));
  const fontScale = useTheme((theme) => theme.fontScale);
  const fittedScale = useRef(fontScale);
  useLayoutEffect(() => {
    if (fontScale === fittedScale.current) return;
    fittedScale.current = fontScale;
    // Texts take on their new size with the next picture.
    const frame = requestAnimationFrame(() => fit(bubble.current!));
    return () => cancelAnimationFrame(frame);
  }, [fontScale]);
  return bubble;
}

function fit(bubble: HTMLElement): void {
  bubble.style.width = "";
  // All bubbles of a page are measured together, before they are painted.
  if (changed.size === 0) queueMicrotask(fitChanged);
  changed.add(bubble);
}

function fitChanged(): void {
  const widths = [...changed].map((bubble) => [bubble, snugWidth(bubble)] as const);
  changed.clear();
  for (const [bubble, width] of widths) if (width !== undefined) bubble.style.width = `${width}px`;
}

/** Undefined where the style sheets are right. */
function snugWidth(bubble: HTMLElement): number | undefined {
  const text = bubble.firstElementChild as HTMLElement | null;
  const time = text?.querySelector("[data-corner]");
  if (!text || !time || bubble.childElementCount > 1) return undefined;
  const range = document.createRange();
  range.setStart(text, 0);
  range.setEndBefore(time);
  const lines = range.getBoundingClientRect();
  const corner = time.getBoundingClientRect();
  if (corner.top < lines.bottom - corner.height / 2) return undefined;
  const needed = Math.max(lines.width, corner.width) / scaleOf(bubble);
  // These are rounded widths, which mustn't break a line.
  return Math.ceil(needed) + 1 + bubble.offsetWidth - text.offsetWidth;
}
