import type { Preferences } from "../../platform/Preferences.ts";
import { remember } from "../../platform/remember.ts";

const key = "desktopSidebarWidth";
const narrowest = 280;
const widest = 480;

/** What the user pulled it to; null for a share of the window. */
export function readSidebarWidth(preferences: Preferences): number | null {
  const stored = preferences.getDouble(key);
  return stored === undefined ? null : Math.min(widest, Math.max(narrowest, stored));
}

export function storeSidebarWidth(preferences: Preferences, width: number | null): void {
  if (width !== null) remember(preferences, key, width);
}

/** The other pane keeps nearly half of the window. */
export function clampSidebarWidth(width: number, windowWidth: number): number {
  return Math.max(narrowest, Math.min(width, widest, 0.55 * windowWidth));
}
