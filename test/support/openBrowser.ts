import { type Browser, type BrowserContextOptions, chromium, type Page } from "playwright-core";
import { findBrowser } from "../../host/window/openWindow.ts";

export interface BrowserRun {
  readonly browser: Browser;
  /** A page with cookies and storage of its own, tablet-sized unless said otherwise. */
  readonly newPage: (options?: BrowserContextOptions) => Promise<Page>;
  readonly close: () => Promise<void>;
}

/** The browser that is installed here, without a window. */
export async function openBrowser(): Promise<BrowserRun> {
  const browser = await chromium.launch({
    executablePath: findBrowser(),
    args: ["--disable-gpu", "--disable-background-networking"],
  });
  return {
    browser,
    newPage: async (options) => {
      const context = await browser.newContext({ viewport: { width: 1280, height: 800 }, ...options });
      // Below the limit of a test, which wouldn't say what it waited for.
      context.setDefaultTimeout(60_000);
      return context.newPage();
    },
    close: () => browser.close(),
  };
}
