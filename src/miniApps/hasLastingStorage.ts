import { browserStorage } from "../../protocol/browserStorage.ts";
import type { Preferences } from "../platform/Preferences.ts";
import { remember } from "../platform/remember.ts";
import type { TdAccount } from "../tdlib/TdAccount.ts";

const { ownMark, allMarks } = browserStorage;

/**
 * Whether mini apps find again what they stored in the browser, such as a sign-in. That is so only for the first account
 * that opens one: they would know by it who else is at this machine, or that two accounts are one person's.
 */
export function hasLastingStorage(td: Pick<TdAccount, "preferences">, preferences: Preferences): boolean {
  const marks = preferences.getStringList(allMarks) ?? [];
  const own = td.preferences.getString(ownMark);
  if (own !== undefined && marks.includes(own)) return marks[0] === own;
  const mark = crypto.randomUUID();
  remember(td.preferences, ownMark, mark);
  remember(preferences, allMarks, [...marks, mark]);
  return marks.length === 0;
}
