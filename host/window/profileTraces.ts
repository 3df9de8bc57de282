import { readdir, readFile, rm } from "node:fs/promises";
import { join } from "node:path";
import { writeFileSafely } from "../writeFileSafely.ts";

/**
 * What mini apps let the browser keep, and what a window showed, to bring it back after a crash: words in fields, and how
 * mini apps were opened, which says who the user is.
 */
const traces = ["Cache", "Code Cache", "Session Storage", "Sessions", "Sessions_Encrypted"];
/** Also where and how large the window was. */
const settings = "Preferences";

/** Takes what the user did out of the profile of a browser that doesn't run. */
export async function removeTraces(profile: string): Promise<void> {
  await remove(profile, traces);
}

/** The same, and everything that web pages have stored, with the names of their sites. */
export async function removeStorage(profile: string): Promise<void> {
  const folder = join(profile, "Default");
  await remove(
    profile,
    (await readdir(folder)).filter((name) => name !== settings),
  );
  const kept = JSON.parse(await readFile(join(folder, settings), "utf8"));
  delete kept.profile?.content_settings;
  await writeFileSafely(join(folder, settings), JSON.stringify(kept));
}

async function remove(profile: string, names: readonly string[]): Promise<void> {
  await Promise.all(
    names.map((name) => rm(join(profile, "Default", name), { recursive: true, force: true, maxRetries: 3 })),
  );
}
