import { readFile, readlink, realpath } from "node:fs/promises";
import { join } from "node:path";

/**
 * By a browser of an earlier run, or by one that takes long to end: its lock names it. That may outlive it, and come along
 * with a copy of the profile: then its number is another program's, or that of a browser with the first profile.
 */
export async function isProfileInUse(profile: string): Promise<boolean> {
  try {
    const number = (await readlink(join(profile, "SingletonLock"))).split("-").at(-1);
    const command = await readFile(`/proc/${number}/cmdline`, "utf8");
    const [, used = ""] = /\0--user-data-dir=([^\0]+)/.exec(command) ?? [];
    return (await realpath(used)) === (await realpath(profile));
  } catch {
    return false;
  }
}
