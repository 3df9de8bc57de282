import type { Disposable } from "../../base/Disposable.ts";
import type { PixelSize } from "./messages.ts";

type Listener = (size: PixelSize) => void;

/** Stickers are drawn for this size; larger ones are stretched. */
const longestSide = 512;

const listeners = new Map<Element, Listener>();
let observer: ResizeObserver | undefined;

/** Tells an element's size in the screen's own pixels, at first and when it changes. Never an empty one. */
export function watchPixelSize(element: Element, listener: Listener): Disposable {
  observer ??= new ResizeObserver((entries) => {
    for (const { target, devicePixelContentBoxSize } of entries) {
      const [box] = devicePixelContentBoxSize;
      if (box && box.inlineSize > 0 && box.blockSize > 0) {
        listeners.get(target)?.(limited({ width: box.inlineSize, height: box.blockSize }));
      }
    }
  });
  listeners.set(element, listener);
  observer.observe(element, { box: "device-pixel-content-box" });
  return {
    dispose: () => {
      listeners.delete(element);
      observer?.unobserve(element);
    },
  };
}

function limited({ width, height }: PixelSize): PixelSize {
  const scale = Math.min(1, longestSide / Math.max(width, height));
  return { width: Math.max(1, Math.round(width * scale)), height: Math.max(1, Math.round(height * scale)) };
}
