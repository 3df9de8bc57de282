import type { FileService } from "./Platform.ts";
import type { Preferences } from "./Preferences.ts";

/** Whether a preference names the temporary file: it is still to be sent. The host asks the same when it tidies up. */
export function isRemembered(
  path: string,
  preferences: Preferences,
  { temporaryDirectory }: Pick<FileService, "temporaryDirectory">,
): boolean {
  const [entry = ""] = path.slice(temporaryDirectory.length + 1).split("/");
  return preferences.keys().some((key) => preferences.getString(key)?.includes(entry));
}
