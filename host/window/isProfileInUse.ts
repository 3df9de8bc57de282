import { readlink } from "node:fs/promises";
import { join } from "node:path";

/** By a browser of an earlier run, or by one that takes long to end: its lock names it, and may outlive it. */
export async function isProfileInUse(profile: string): Promise<boolean> {
  const lock = await readlink(join(profile, "SingletonLock")).catch(() => "");
  try {
    return lock !== "" && process.kill(Number(lock.split("-").at(-1)), 0);
  } catch {
    return false;
  }
}
