import { miniAppStorage } from "../../protocol/miniAppStorage.ts";
import type { PreferenceStore } from "../services/PreferenceStore.ts";
import { isProfileInUse } from "./isProfileInUse.ts";
import { removeStorage, removeTraces } from "./profileTraces.ts";

const { ownMark, allMarks } = miniAppStorage;

/**
 * After the window's end. What mini apps stored stays until one of the accounts that opened them has left: the browser
 * doesn't keep apart on the disk what is whose.
 */
export async function tidyUp(
  profile: string,
  preferences: PreferenceStore,
  /** By the user. Else the page may have left its last changes in that storage, for the next one to write. */
  isClosed: boolean,
): Promise<void> {
  if (await isProfileInUse(profile)) return;
  await removeTraces(profile);
  if (!isClosed) return;
  const values = preferences.snapshot();
  const present = Object.entries(values).flatMap(([name, value]) =>
    /^account\.\d+\./.test(name) && name.endsWith(`.${ownMark}`) ? [value] : [],
  );
  const marks = values[allMarks];
  if (!Array.isArray(marks) || marks.every((mark) => present.includes(mark))) return;
  // Should the disk be full, the browser's storage alone has what the user changed last.
  await preferences.write({});
  await removeStorage(profile);
  await preferences.write({ [allMarks]: null });
}
