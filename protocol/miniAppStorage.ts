/**
 * The window's browser has one lasting storage for the pages of all mini apps. The first account that opens one gets it,
 * and with the account it goes: these preferences say whether it is taken, and, among an account's own, by whom.
 */
export const miniAppStorage = { isTaken: "miniApps.isStorageTaken", isOwn: "miniApps.hasStorage" } as const;
