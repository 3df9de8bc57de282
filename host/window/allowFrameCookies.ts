import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { writeFileSafely } from "../writeFileSafely.ts";

/**
 * Lets mini apps keep their own sign-ins: the window's browser otherwise blocks the cookies of every page in a frame.
 * For a browser that doesn't run yet.
 */
export async function allowFrameCookies(profile: string): Promise<void> {
  const file = join(profile, "Default", "Preferences");
  try {
    const settings = JSON.parse(await readFile(file, "utf8").catch(orEmpty));
    if (settings.profile?.cookie_controls_mode === 0) return;
    settings.profile = { ...settings.profile, cookie_controls_mode: 0 };
    await writeFileSafely(file, JSON.stringify(settings));
  } catch (error) {
    // The program works without it.
    console.error("The browser's settings can't be changed:", error);
  }
}

function orEmpty(error: NodeJS.ErrnoException): string {
  if (error.code === "ENOENT") return "{}";
  throw error;
}
