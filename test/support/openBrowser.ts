import {
  type Browser,
  type BrowserContext,
  type BrowserContextOptions,
  chromium,
  type LaunchOptions,
  type Locator,
  type Page,
} from "playwright-core";
import { findBrowser } from "../../host/window/browser.mjs";

export interface PageOptions extends BrowserContextOptions {
  /** What lies behind frosted surfaces is blurred, as users see it. Without a graphics card that is nearly all the work. */
  readonly hasBlur?: boolean;
  /** Scrollbars that the mouse can pull, as a window on a desktop has them. Else there are none. */
  readonly hasScrollbars?: boolean;
}

export interface BrowserRun {
  /** A page with cookies and storage of its own, tablet-sized unless said otherwise. */
  readonly newPage: (options?: PageOptions) => Promise<Page>;
  /** Closes the pages. The browser stays for the next file that runs in this process, and ends with it. */
  readonly close: () => Promise<void>;
}

/** The browser takes only the last such list, so what Playwright leaves out is named again. */
const unusedFeatures = [
  // Pages of the address bar, which nobody sees here: they take longer to load than a small page of ours.
  "WebUIOmniboxPopup",
  "WebUIOmniboxAimPopup",
  "AimEnabled",
  "AvoidCorsURLLoaderRestartOnRedirect",
  "AvoidUnnecessaryBeforeUnloadCheckSync",
  "DestroyProfileOnBrowserClose",
  "HttpsFirstBalancedModeAutoEnable",
  "HttpsUpgrades",
  "LensOverlay",
  "MediaRouter",
  "NetworkTimeServiceQuerying",
  "OptimizationHints",
  "PaintHolding",
  "PreconnectToSearch",
  // A process for a next page that never comes, with each page.
  "SpareRendererForSitePerProcess",
  "SuppressFullscreenFromUnfocusedView",
  "ThirdPartyStoragePartitioning",
].join();

/** With scrollbars or without. */
const running = new Map<boolean, Promise<Browser>>();

export const launchOptions: LaunchOptions = {
  executablePath: findBrowser(),
  args: [
    "--disable-gpu",
    `--disable-features=${unusedFeatures}`,
    "--disable-background-networking",
    // A microphone that beeps, and may be used.
    "--use-fake-device-for-media-stream",
    "--use-fake-ui-for-media-stream",
    // Two pages talk to each other also on a machine without a network.
    "--allow-loopback-in-peer-connection",
  ],
};

export const pageDefaults: BrowserContextOptions = { viewport: { width: 1280, height: 800 } };

function launch(hasScrollbars: boolean): Promise<Browser> {
  const ignoreDefaultArgs = hasScrollbars ? ["--hide-scrollbars"] : [];
  const browser = chromium.launch({ ...launchOptions, ignoreDefaultArgs });
  running.set(hasScrollbars, browser);
  return browser;
}

/** The browser that is installed here, without a window. */
export async function openBrowser(): Promise<BrowserRun> {
  return {
    newPage: async ({ hasBlur, hasScrollbars = false, ...options } = {}) => {
      const browser = await (running.get(hasScrollbars) ?? launch(hasScrollbars));
      const context = await browser.newContext({ ...pageDefaults, ...options });
      await prepareContext(context, hasBlur);
      const page = await context.newPage();
      comeByKeys(page);
      return page;
    },
    close: async () => {
      const browsers = await Promise.all(running.values());
      const contexts = browsers.flatMap((browser) => browser.contexts());
      await Promise.all(contexts.map((context) => context.close()));
    },
  };
}

export async function prepareContext(context: BrowserContext, hasBlur = false): Promise<void> {
  // Below the limit of a test, which wouldn't say what it waited for.
  context.setDefaultTimeout(60_000);
  if (!hasBlur) await context.addInitScript(leaveOutBlur);
  await context.addInitScript(loadFontsWhenDrawn);
}

const prepared = new WeakSet<object>();

/**
 * A test gives the keyboard to a control from outside as it presses a key there. People come there by other keys, and the
 * program takes an Enter without them for one that was meant for something else.
 */
function comeByKeys(page: Page): void {
  const locators: Locator = Object.getPrototypeOf(page.locator("*"));
  if (prepared.has(locators)) return;
  prepared.add(locators);
  const { press } = locators;
  locators.press = async function (this: Locator, key, options) {
    if (key === "Enter") await this.page().keyboard.press("Shift");
    await press.call(this, key, options);
  };
}

/** Runs in the page, on its own. */
export function leaveOutBlur(): void {
  const sheet = new CSSStyleSheet();
  sheet.replaceSync("* { backdrop-filter: none !important }");
  document.adoptedStyleSheets = [sheet];
}

/** The same. For whoever reads Chinese, the program loads some eighty parts of fonts beforehand, on each page anew. */
function loadFontsWhenDrawn(): void {
  const { load } = FontFace.prototype;
  FontFace.prototype.load = async function () {
    return document.fonts.has(this) ? this : load.call(this);
  };
}
