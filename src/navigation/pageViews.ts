import { type ComponentType, createElement, useEffect, useState } from "react";
import { reportError } from "../base/reportError.ts";
import type { PageName, Pages } from "./Pages.ts";

type Loader<K extends PageName> = () => Promise<ComponentType<Pages[K]["input"]>>;

/** Where each page's view lives; it is loaded when the page first opens. */
export type PageLoaders = { [K in PageName]: Loader<K> };

type AnyPageView = ComponentType<object>;

interface PageSource {
  readonly View: AnyPageView;
  readonly load: () => Promise<unknown>;
}

const sources = new Map<PageName, PageSource>();

export function registerPages(loaders: Partial<PageLoaders>): void {
  for (const [name, load] of Object.entries(loaders))
    sources.set(name as PageName, sourceOf(load as () => Promise<AnyPageView>));
}

export function pageView(name: PageName): AnyPageView {
  const source = sources.get(name);
  if (!source) throw new Error(`Nobody has registered the page "${name}"`);
  return source.View;
}

/** Gets a page ready that the user will open soon, so that it is there with the first picture. */
export async function preloadPage(name: PageName): Promise<void> {
  await sources.get(name)?.load().catch(reportError);
}

/**
 * Draws a page that is loaded already at once. (React's own way of waiting for a view holds back its first
 * picture, even when there is nothing left to wait for.)
 */
function sourceOf(loadView: () => Promise<AnyPageView>): PageSource {
  let loaded: AnyPageView | null = null;
  let loading: Promise<AnyPageView> | null = null;
  const load = () => {
    loading ??= loadView().then(
      (view) => {
        loaded = view;
        return view;
      },
      (error) => {
        // The next one who opens the page tries again.
        loading = null;
        throw error;
      },
    );
    return loading;
  };
  function Page(input: object) {
    const [View, setView] = useState(() => loaded);
    useEffect(() => {
      if (View) return;
      load().then(
        (view) => setView(() => view),
        // As if drawing it had failed: whoever shows the page says so.
        (error) =>
          setView(() => {
            throw error;
          }),
      );
    }, [View]);
    return View && createElement(View, input);
  }
  return { View: Page, load };
}
