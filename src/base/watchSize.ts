import type { Disposable } from "./Disposable.ts";

/**
 * Tells an element's size, at first and when it changes. Under the app lock it isn't in the page, where nothing has a size:
 * so whoever follows it keeps the one it had.
 */
export function watchSize(element: Element, onSize: () => void): Disposable {
  const observer = new ResizeObserver(() => element.isConnected && onSize());
  observer.observe(element);
  return { dispose: () => observer.disconnect() };
}
