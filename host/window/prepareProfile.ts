import { readFile, readlink, rm } from "node:fs/promises";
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

/** On a large screen the browser's own choice is higher than wide: too narrow for a chat beside the list. */
const firstPlace = {
  left: 360,
  top: 140,
  right: 1560,
  bottom: 940,
  maximized: false,
  // From a screen of another size, the browser makes it fit.
  work_area_left: 0,
  work_area_top: 0,
  work_area_right: 1920,
  work_area_bottom: 1080,
};

/** Settings by their names, in groups. */
interface Group {
  [name: string]: unknown;
}

/** Makes the profile fit for a window of the program at this address, before its browser starts. */
export async function prepareProfile(profile: string, address: string): Promise<void> {
  const folder = join(profile, "Default");
  const results = await Promise.allSettled([
    changeSettings(join(folder, "Preferences"), address),
    freeProfile(profile),
  ]);
  // The program works without it.
  for (const result of results)
    if (result.status === "rejected")
      console.error("The browser's profile can't be prepared:", result.reason);
}

/**
 * A lock that was copied here, or is older than the machine's name, has the browser ask its user, or give the window to the
 * browser of the first profile. One that comes meanwhile is that of a browser which is just starting.
 */
async function freeProfile(profile: string): Promise<void> {
  const lock = await readlink(join(profile, "SingletonLock")).catch(() => null);
  if (await isProfileInUse(profile)) return;
  for (const part of lock === null ? [] : ["Lock", "Socket", "Cookie"])
    await rm(join(profile, `Singleton${part}`), { force: true });
  await removeTraces(profile);
}

async function changeSettings(file: string, address: string): Promise<void> {
  const settings = await readFile(file, "utf8").catch(orEmpty);
  const changed: Group = JSON.parse(settings);
  for (const [name, value] of Object.entries(wanted)) {
    const groups = name.split(".");
    const last = groups.pop()!;
    groupIn(changed, groups)[last] = value;
  }
  placeWindow(groupIn(changed, ["browser", "app_window_placement"]), address);
  // A browser of an earlier start may still use the file.
  if (JSON.stringify(changed) !== JSON.stringify(JSON.parse(settings)))
    await writeFileSafely(file, JSON.stringify(changed));
}

/** It is made when it isn't there. */
function groupIn(settings: Group, names: readonly string[]): Group {
  let group = settings;
  for (const name of names) {
    group[name] ??= {};
    group = group[name] as Group;
  }
  return group;
}

/** The browser stores where a window stood under its address, split at the dots, but looks for it under the whole one. */
function placeWindow(places: Group, address: string): void {
  const { host, pathname } = new URL(address);
  const name = `${host}_${pathname}`;
  const last = name.split(".").reduce<unknown>((group, part) => (group as Group | undefined)?.[part], places);
  places[name] = last ?? places[name] ?? firstPlace;
}

function orEmpty(error: NodeJS.ErrnoException): string {
  if (error.code === "ENOENT") return "{}";
  throw error;
}
