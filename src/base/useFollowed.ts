import { useCallback, useContext, useRef, useSyncExternalStore } from "react";
import type { Disposable } from "./Disposable.ts";
import { StandstillContext } from "./Standstill.ts";

/** Reads a value, and again whenever it is told of a change. Both functions stay the same for as long as their source. */
export function useFollowed<T>(follow: (onChange: () => void) => Disposable, read: () => T): T {
  const standstill = useContext(StandstillContext);
  const listener = useRef<() => void>(undefined);
  const source = useRef<unknown>(undefined);
  const shown = useRef<T>(undefined);
  const subscribe = useCallback(
    (onChange: () => void) => {
      listener.current = onChange;
      const subscription = follow(() => standstill.tell(onChange));
      return () => subscription.dispose();
    },
    [follow, standstill],
  );
  const readUnlessStill = () => {
    if (standstill.isOn && listener.current && source.current === follow) {
      // A view can be drawn anew for reasons of its own, and want something else from then on.
      standstill.tell(listener.current);
      return shown.current as T;
    }
    source.current = follow;
    shown.current = read();
    return shown.current;
  };
  // The second one lets a view be drawn as text, without a browser.
  return useSyncExternalStore(subscribe, readUnlessStill, readUnlessStill);
}
