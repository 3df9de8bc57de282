import { useCallback, useContext, useSyncExternalStore } from "react";
import type { Disposable } from "./Disposable.ts";
import { StandstillContext } from "./Standstill.ts";

/** Reads a value, and again whenever it is told of a change. Both functions stay the same for as long as their source. */
export function useFollowed<T>(follow: (onChange: () => void) => Disposable, read: () => T): T {
  const standstill = useContext(StandstillContext);
  const subscribe = useCallback(
    (onChange: () => void) => {
      const subscription = follow(() => standstill.tell(onChange));
      return () => subscription.dispose();
    },
    [follow, standstill],
  );
  // The second one lets a view be drawn as text, without a browser.
  return useSyncExternalStore(subscribe, read, read);
}
