import { type ChildProcess, spawn } from "node:child_process";
import { accessSync, constants } from "node:fs";
import { delimiter, join } from "node:path";
import { PlainError } from "../PlainError.ts";

const browsers = [
  "chromium",
  "chromium-browser",
  "google-chrome",
  "google-chrome-stable",
  "microsoft-edge",
  "brave-browser",
];

const withoutWindow = "or start with --no-window and open the printed address in a browser.";

/** The browser that draws the program's window: named by ZELK_BROWSER, else the first one installed. */
export function findBrowser(): string {
  const named = process.env.ZELK_BROWSER;
  const found = (named ? [named] : browsers).map(findProgram).find((path) => path !== null);
  if (found) return found;
  throw new PlainError(
    named
      ? `The browser that ZELK_BROWSER names isn't there: ${named}`
      : `No Chromium found. Install it ("apt-get install chromium"), ${withoutWindow}`,
  );
}

export function checkDisplay(): void {
  if (process.platform !== "linux" || process.env.DISPLAY || process.env.WAYLAND_DISPLAY) return;
  throw new PlainError(
    `There is no display to open a window on. Start from a desktop session, ${withoutWindow}`,
  );
}

/** Opens the address as a program's window, without tabs and address bar. */
export function openWindow(browser: string, address: string, profile: string): ChildProcess {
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
    // Nothing from chats outlives them here, and the page's address is another one at each start.
    "--disk-cache-size=1",
    ...(isRoot ? ["--no-sandbox"] : []),
  ];
  return spawn(browser, flags, { stdio: "ignore" });
}

export function findProgram(name: string): string | null {
  const candidates = name.includes("/")
    ? [name]
    : (process.env.PATH ?? "").split(delimiter).map((folder) => join(folder, name));
  return candidates.find(isExecutable) ?? null;
}

function isExecutable(path: string): boolean {
  try {
    accessSync(path, constants.X_OK);
    return true;
  } catch {
    return false;
  }
}
