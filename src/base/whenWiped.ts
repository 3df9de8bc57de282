import type { Disposable } from "./Disposable.ts";

/**
 * The browser's graphics may crash, most often as the machine wakes up, and leave every canvas empty. `paint` is called each
 * time this one can be painted anew; it has forgotten all that was set for painting, too.
 */
export function whenWiped(canvas: HTMLCanvasElement, paint: () => void): Disposable {
  canvas.addEventListener("contextrestored", paint);
  return { dispose: () => canvas.removeEventListener("contextrestored", paint) };
}
