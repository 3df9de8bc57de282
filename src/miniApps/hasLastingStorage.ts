import { miniAppStorage } from "../../protocol/miniAppStorage.ts";
import type { Preferences } from "../platform/Preferences.ts";
import { remember } from "../platform/remember.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";

/**
 * Whether mini apps find again what they stored in the browser, such as a sign-in. That is so for one account only: they
 * would know by it who else is at this machine, or that two accounts are one person's.
 */
export function hasLastingStorage(td: Pick<TdAccount, "preferences">, preferences: Preferences): boolean {
  const isOwn = td.preferences.getBool(miniAppStorage.isOwn) ?? false;
  if (isOwn || preferences.getBool(miniAppStorage.isTaken)) return isOwn;
  remember(preferences, miniAppStorage.isTaken, true);
  remember(td.preferences, miniAppStorage.isOwn, true);
  return true;
}
