import { miniAppStorage } from "../../protocol/miniAppStorage.ts";
import type { PreferenceStore } from "../services/PreferenceStore.ts";
import { isProfileInUse } from "./isProfileInUse.ts";
import { removeStorage, removeTraces } from "./profileTraces.ts";

/** After the window's end. What mini apps stored stays for as long as the account does that they stored it for. */
export async function tidyUp(profile: string, preferences: PreferenceStore): Promise<void> {
  if (await isProfileInUse(profile)) return;
  await removeTraces(profile);
  const names = Object.keys(preferences.snapshot());
  const hasOwner = names.some((name) => /^account\.\d+\./.test(name) && name.endsWith(miniAppStorage.isOwn));
  if (hasOwner || !names.includes(miniAppStorage.isTaken)) return;
  // Should the disk be full, the browser's storage alone has what the user changed last.
  await preferences.write({});
  await removeStorage(profile);
  await preferences.write({ [miniAppStorage.isTaken]: null });
}
