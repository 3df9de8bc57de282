/**
 * Under these names the preferences have who stored something in the window's browser. By way of mini apps: each account has
 * a mark of its own among its preferences, which goes with it, and there is a list of all marks, the oldest first. The program
 * itself keeps there what the host hasn't confirmed, so any account that has left may have words there.
 */
export const browserStorage = {
  ownMark: "miniApps.storage",
  allMarks: "miniApps.storages",
  hasLeft: "browserStorage.hasLeft",
} as const;
