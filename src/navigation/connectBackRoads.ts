import { type Disposable, DisposableStore } from "../base/Disposable.ts";
import type { BackDispatcher } from "./BackDispatcher.ts";
import { keepSpareEntry } from "./keepSpareEntry.ts";

/**
 * Brings Escape and the browser's (or the system's) Back to the dispatcher. The browser only tells
 * of Back by leaving a history entry, so one spare entry is always kept to be left.
 */
export function connectBackRoads(dispatcher: BackDispatcher, target: Window = window): Disposable {
  const store = new DisposableStore();
  const onPopState = () => {
    keepSpareEntry(target);
    dispatcher.back();
  };
  const onKeyDown = (event: KeyboardEvent) => {
    if (event.key !== "Escape" || event.defaultPrevented) return;
    if (dispatcher.back()) event.preventDefault();
  };
  if (!(target.history.state as { spare?: boolean } | null)?.spare) keepSpareEntry(target);
  target.addEventListener("popstate", onPopState);
  target.addEventListener("keydown", onKeyDown);
  store.addCallback(() => target.removeEventListener("popstate", onPopState));
  store.addCallback(() => target.removeEventListener("keydown", onKeyDown));
  return store;
}
