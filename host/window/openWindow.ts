import { type ChildProcess, spawn } from "node:child_process";

interface WindowOptions {
  /** It reaches only this machine: not even where that is, or how words are spelt, can be asked for. */
  readonly isOffline?: boolean;
  /** What the browser complains of can be read. */
  readonly complaints?: "ignore" | "pipe";
}

/** Nothing listens there. */
const nobody = "http://127.0.0.1:9";

/** Parts of the browser that ask its maker: for the time, for advice on pages, for search, and what fields are for. */
const talkative = [
  "AimEnabled",
  "AutofillServerCommunication",
  "NetworkTimeServiceQuerying",
  "OptimizationGuideModelDownloading",
  "OptimizationHints",
  "PreconnectToSearch",
].join();

/** Opens the address as a program's window, without tabs and address bar. */
export function openWindow(
  browser: string,
  address: string,
  profile: string,
  { isOffline = false, complaints = "ignore" }: WindowOptions = {},
): ChildProcess {
  const isRoot = process.getuid?.() === 0;
  if (isRoot) console.warn("Running as root: the browser's sandbox is off. Better start as a normal user.");
  const flags = [
    `--app=${address}`,
    `--user-data-dir=${profile}`,
    "--class=Zelk",
    "--no-first-run",
    "--no-default-browser-check",
    // A messenger works on while its window is covered or minimised.
    "--disable-background-timer-throttling",
    "--disable-backgrounding-occluded-windows",
    "--disable-renderer-backgrounding",
    // Voice messages play one after the other without a click for each.
    "--autoplay-policy=no-user-gesture-required",
    // The window shows this program only: the browser's own services stay quiet.
    "--disable-background-networking",
    "--disable-component-update",
    "--disable-sync",
    `--disable-features=${talkative}`,
    // It still wants to know who is signed in there, fetches parts that it needs, and signs up for news: from nobody.
    `--gaia-config-contents={"urls":{"gaia_url":{"url":"${nobody}"}}}`,
    `--component-updater=url-source=${nobody}`,
    `--gcm-checkin-url=${nobody}`,
    ...(isOffline ? [`--proxy-server=${nobody}`] : []),
    // Its keys and menus would save, print or search what lies under the PIN pad, or open a window without one.
    "--force-app-mode",
    // They could read along.
    "--disable-extensions",
    // Else a mini app takes the keyboard from what lies over it.
    "--enable-features=BlockingFocusWithoutUserActivation",
    // Nothing from chats outlives them here, and the page's address is another one at each start.
    "--disk-cache-size=1",
    ...(isRoot ? ["--no-sandbox"] : []),
  ];
  return spawn(browser, flags, { stdio: ["ignore", "ignore", complaints] });
}
