import { readlink } from "node:fs/promises";
import { join } from "node:path";
import { miniAppStorage } from "../../protocol/miniAppStorage.ts";
import type { PreferenceStore } from "../services/PreferenceStore.ts";
import { removeTraces } from "./removeTraces.ts";

/** After the window's end. What mini apps stored stays for as long as the account does that they stored it for. */
export async function tidyUp(profile: string, preferences: PreferenceStore): Promise<void> {
  if (await isInUse(profile)) return;
  await removeTraces(profile);
  const names = Object.keys(preferences.snapshot());
  const hasOwner = names.some((name) => /^account\.\d+\./.test(name) && name.endsWith(miniAppStorage.isOwn));
  if (hasOwner || !names.includes(miniAppStorage.isTaken)) return;
  // Should the disk be full, the browser's storage alone has what the user changed last.
  await preferences.write({});
  await removeTraces(profile, true);
  await preferences.write({ [miniAppStorage.isTaken]: null });
}

/** By a browser of an earlier run, or by one that takes long to end: its lock names it, and may outlive it. */
async function isInUse(profile: string): Promise<boolean> {
  const lock = await readlink(join(profile, "SingletonLock")).catch(() => "");
  try {
    return lock !== "" && process.kill(Number(lock.split("-").at(-1)), 0);
  } catch {
    return false;
  }
}
