import { readFile } from "node:fs/promises";
import { join } from "node:path";
import { writeFileSafely } from "../writeFileSafely.ts";
import { isProfileInUse } from "./isProfileInUse.ts";
import { removeTraces } from "./profileTraces.ts";

/** For the program's own page, and no mini app in it. */
const allowed = { "http://127.0.0.1,*": { setting: 1 } };

/** What the program asks of its window's browser, by the browser's own names. */
const wanted = {
  // Mini apps keep their own sign-ins: the cookies of every page in a frame are blocked otherwise.
  "profile.cookie_controls_mode": 0,
  // Nobody: they would show what lies under the PIN pad.
  "devtools.availability": 2,
  // Questions of the browser would lie over the PIN pad, and lock the program: they take the keyboard.
  "profile.content_settings.exceptions.notifications": allowed,
  "profile.content_settings.exceptions.media_stream_mic": allowed,
  "profile.content_settings.exceptions.media_stream_camera": allowed,
  "profile.content_settings.exceptions.clipboard": allowed,
  "profile.content_settings.exceptions.geolocation": allowed,
};

/** Makes the profile fit for the program's window, before its browser starts. */
export async function prepareProfile(profile: string): Promise<void> {
  const folder = join(profile, "Default");
  const results = await Promise.allSettled([
    changeSettings(join(folder, "Preferences")),
    isProfileInUse(profile).then((isInUse) => (isInUse ? undefined : removeTraces(profile))),
  ]);
  // The program works without it.
  for (const result of results)
    if (result.status === "rejected")
      console.error("The browser's profile can't be prepared:", result.reason);
}

async function changeSettings(file: string): Promise<void> {
  const settings = await readFile(file, "utf8").catch(orEmpty);
  const changed = JSON.parse(settings);
  for (const [name, value] of Object.entries(wanted)) {
    const groups = name.split(".");
    const last = groups.pop()!;
    let group = changed;
    for (const key of groups) group = group[key] ??= {};
    group[last] = value;
  }
  // A browser of an earlier start may still use the file.
  if (JSON.stringify(changed) !== JSON.stringify(JSON.parse(settings)))
    await writeFileSafely(file, JSON.stringify(changed));
}

function orEmpty(error: NodeJS.ErrnoException): string {
  if (error.code === "ENOENT") return "{}";
  throw error;
}
