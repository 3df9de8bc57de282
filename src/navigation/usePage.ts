import { createContext, useContext, useEffect, useLayoutEffect, useRef, useState } from "react";
import type { BackHandler } from "./BackDispatcher.ts";
import type { Navigator, PageEntry } from "./Navigator.ts";

export const NavigatorContext = createContext<Navigator | null>(null);
export const PageContext = createContext<PageEntry | null>(null);

/** The stack that the view stands on: pages pushed here cover the view, and only its own pane. */
export function useNavigator(): Navigator {
  const navigator = useContext(NavigatorContext);
  if (!navigator) throw new Error("There is no navigator around this view");
  return navigator;
}

/** Closes the page that the view belongs to, with its result. */
export function useClosePage(): (result?: unknown) => void {
  const navigator = useNavigator();
  const entry = useContext(PageContext);
  return (result) => entry && navigator.close(entry, result);
}

/** Back for the page that the view belongs to; null where there is nothing to go back to. */
export function usePageBack(): (() => void) | null {
  return usePageBackOf(useContext(PageContext));
}

export function usePageBackOf(entry: PageEntry | null): (() => void) | null {
  const navigator = useContext(NavigatorContext);
  if (!navigator || !entry?.page) return null;
  return () => void navigator.back();
}

/** Lets the view act on Back before its page closes: end a selection, ask about unsaved text. */
export function useBackHandler(handler: BackHandler): void {
  const entry = useContext(PageContext);
  const latest = useRef(handler);
  useLayoutEffect(() => {
    latest.current = handler;
  });
  useEffect(() => {
    const registration = entry?.backHandlers.add(() => latest.current());
    return () => registration?.dispose();
  }, [entry]);
}

/** State for what the user types: it stays with the page also when another layout draws that anew. */
export function usePageState<T>(name: string, initial: T): [T, (value: T) => void] {
  const entry = useContext(PageContext);
  const [value, setValue] = useState(() => (entry?.typed.has(name) ? (entry.typed.get(name) as T) : initial));
  const change = (next: T) => {
    entry?.typed.set(name, next);
    setValue(next);
  };
  return [value, change];
}
