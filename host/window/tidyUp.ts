import { browserStorage } from "../../protocol/browserStorage.ts";
import type { PreferenceStore } from "../services/PreferenceStore.ts";
import { isProfileInUse } from "./isProfileInUse.ts";
import { removeStorage, removeTraces } from "./profileTraces.ts";

const { ownMark, allMarks, hasLeft } = browserStorage;

/**
 * After the window's end. What pages stored stays until an account has left: the browser doesn't keep apart on the disk what
 * is whose, and has there for long what was deleted.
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
  const isAnyGone = Array.isArray(marks) && marks.some((mark) => !present.includes(mark));
  if (!isAnyGone && !values[hasLeft]) return;
  // Should the disk be full, the browser's storage alone has what the user changed last.
  await preferences.write({});
  await removeStorage(profile);
  await preferences.write({ [allMarks]: null, [hasLeft]: null });
}
