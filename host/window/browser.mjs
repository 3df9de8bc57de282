// What a window needs of the machine. Plain JavaScript: `npm start` asks before anything is installed or built.

import { accessSync, constants, realpathSync, statSync } from "node:fs";
import { homedir } from "node:os";
import { basename, delimiter, join } from "node:path";

/** Like the host's own `PlainError`. */
const plainError = (text) => Object.assign(new Error(text), { name: "PlainError" });

const browsers = [
  "chromium",
  "chromium-browser",
  "google-chrome",
  "google-chrome-stable",
  "microsoft-edge",
  "brave-browser",
];

const withoutWindow = 'or type "npm start -- --no-window" and open the printed address in a browser.';

/** The browser that draws the program's window: named by ZELK_BROWSER, else the first one installed. */
export function findBrowser() {
  const found = presentBrowser();
  if (found) return found;
  const named = process.env.ZELK_BROWSER;
  throw plainError(
    named
      ? `ZELK_BROWSER names no program: ${named}`
      : `No Chromium found. Install it ("apt-get install chromium"), ${withoutWindow}`,
  );
}

function presentBrowser() {
  const named = process.env.ZELK_BROWSER;
  return (named ? [named] : browsers).map(findProgram).find((path) => path !== null);
}

/** Browsers from a snap see neither hidden nor temporary folders. This is the one that is theirs; null for all others. */
export function snapFolder() {
  const browser = presentBrowser();
  if (!browser || basename(realpathSync(browser)) !== "snap") return null;
  return join(homedir(), "snap", basename(browser), "common");
}

export function checkDisplay() {
  if (process.platform !== "linux" || process.env.DISPLAY || process.env.WAYLAND_DISPLAY) return;
  throw plainError(`There is no display to open a window on. Start from a desktop session, ${withoutWindow}`);
}

export function findProgram(name) {
  const candidates = name.includes("/")
    ? [name]
    : (process.env.PATH ?? "").split(delimiter).map((folder) => join(folder, name));
  return candidates.find(isExecutable) ?? null;
}

function isExecutable(path) {
  try {
    accessSync(path, constants.X_OK);
    // Folders have that right, too.
    return statSync(path).isFile();
  } catch {
    return false;
  }
}
