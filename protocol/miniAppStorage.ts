/**
 * Under these names the preferences have who stored something in the window's browser by way of mini apps: each account has a
 * mark of its own among its preferences, which goes with it, and there is a list of all marks, the oldest first.
 */
export const miniAppStorage = { ownMark: "miniApps.storage", allMarks: "miniApps.storages" } as const;
