import { type ComponentType, type LazyExoticComponent, lazy } from "react";
import type { PageName, Pages } from "./Pages.ts";

/** Where each page's view lives; it is loaded when the page first opens. */
export type PageLoaders = {
  [K in PageName]?: () => Promise<ComponentType<Pages[K]["input"]>>;
};

type AnyPageView = LazyExoticComponent<ComponentType<object>>;

const views = new Map<PageName, AnyPageView>();

export function registerPages(loaders: PageLoaders): void {
  for (const [name, load] of Object.entries(loaders)) {
    views.set(
      name as PageName,
      lazy(async () => ({ default: (await load()) as ComponentType<object> })),
    );
  }
}

/** Undefined for a page that nobody has built yet. */
export function pageView(name: PageName): AnyPageView | undefined {
  return views.get(name);
}
