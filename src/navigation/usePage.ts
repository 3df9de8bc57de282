import { createContext, useCallback, useContext, useLayoutEffect, useReducer, useRef, useState } from "react";
import type { Disposable } from "../base/Disposable.ts";
import { useSelector } from "../base/useSelector.ts";
import type { BackHandler } from "./BackDispatcher.ts";
import { appNavigator, type Navigator, type PageEntry } from "./Navigator.ts";
import { PageState } from "./PageState.ts";

/** What stands beside all stacks opens its pages over the whole program. */
export const NavigatorContext = createContext(appNavigator);
export const PageContext = createContext<PageEntry | null>(null);

/** The stack that the view stands on: pages pushed here cover the view, and only its own pane. */
export function useNavigator(): Navigator {
  return useContext(NavigatorContext);
}

/**
 * For what goes on after a while: the stack that the view's page lies on by then, which is another one after the window
 * went over to another layout.
 */
export function useLatestNavigator(): () => Navigator {
  const navigator = useNavigator();
  const entry = useContext(PageContext);
  return () => entry?.navigator ?? navigator;
}

/** For the heading that names the page that the view belongs to: screen readers say it when the page opens. */
export function usePageTitleId(): string | undefined {
  const entry = useContext(PageContext);
  return entry?.page ? titleIdOf(entry) : undefined;
}

export const titleIdOf = ({ key }: PageEntry): string => `page-title-${key}`;

/** Closes the page that the view belongs to, with its result. */
export function useClosePage(): (result?: unknown) => void {
  const entry = useContext(PageContext);
  return useCallback((result) => entry?.navigator?.close(entry, result), [entry]);
}

/** Back for the page that the view belongs to; null where there is nothing to go back to. */
export function usePageBack(): (() => void) | null {
  return usePageBackOf(useContext(PageContext));
}

export function usePageBackOf(entry: PageEntry | null): (() => void) | null {
  const navigator = useContext(NavigatorContext);
  if (!entry?.page) return null;
  return () => void navigator.back();
}

/** Lets the view act on Back before its page closes: end a selection, ask about unsaved text. */
export function useBackHandler(handler: BackHandler): void {
  const entry = useContext(PageContext);
  const latest = useRef(handler);
  useLayoutEffect(() => {
    latest.current = handler;
  });
  // Before the page can be seen: somebody may go back at once.
  useLayoutEffect(() => {
    const registration = entry?.backHandlers.add(() => latest.current());
    return () => registration?.dispose();
  }, [entry]);
}

/** State for what the user types and chooses: it stays with the page also when another layout draws that anew. */
export function usePageState<T>(name: string, initial: T | (() => T)): [T, (value: T) => void] {
  const entry = useContext(PageContext);
  const [state] = useState(() => entry?.state ?? new PageState());
  const [first] = useState(initial);
  const value = useSelector(state, (all) => all.get(name, first));
  const [, drawAgain] = useReducer((count: number) => count + 1, 0);
  const set = (next: T) => {
    state.set(name, next);
    // React listens to the state only a moment after it has drawn the page, and puts back what is typed before that.
    drawAgain();
  };
  return [value, useCallback(set, [state, name])];
}

/** A model that lives as long as the page, not the view. */
export function usePageModel<T extends Disposable>(name: string, make: () => T): T {
  const entry = useContext(PageContext)!;
  const [model] = useState(() => {
    const known = entry.state.get<T | null>(name, null);
    if (known) return known;
    const made = entry.resources.add(make());
    entry.state.set(name, made);
    return made;
  });
  return model;
}
