import {
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test } from "vitest";
import { prepareProfile } from "./prepareProfile.ts";

test("changes what the program needs, and keeps the browser's other settings and data", async () => {
  const profile = mkdtempSync(join(tmpdir(), "zelk-profile-"));
  const folder = join(profile, "Default");
  const file = join(folder, "Preferences");
  const read = () => JSON.parse(readFileSync(file, "utf8"));
  const ownPage = { "http://127.0.0.1,*": { setting: 1 } };
  const allowed = {
    notifications: ownPage,
    media_stream_mic: ownPage,
    media_stream_camera: ownPage,
    clipboard: ownPage,
    geolocation: ownPage,
  };
  const devtools = { availability: 2 };
  const address = "file:///home/ana/.local/open.html";
  const browser = { app_window_placement: { "_/home/ana/.local/open.html": expect.anything() } };
  await prepareProfile(profile, address);
  expect(read()).toEqual({
    profile: { cookie_controls_mode: 0, content_settings: { exceptions: allowed } },
    devtools,
    browser,
  });

  const refused = { notifications: { "http://127.0.0.1:47680,*": { setting: 2 } }, sound: {} };
  const own = { name: "Zelk", cookie_controls_mode: 1, content_settings: { exceptions: refused } };
  writeFileSync(file, JSON.stringify({ zoom: 2, profile: own }));
  for (const name of ["Cache/Cache_Data", "Code Cache/js", "Local Storage"])
    mkdirSync(join(folder, name), { recursive: true });
  await prepareProfile(profile, address);
  expect(read()).toEqual({
    zoom: 2,
    profile: {
      name: "Zelk",
      cookie_controls_mode: 0,
      content_settings: { exceptions: { ...allowed, sound: {} } },
    },
    devtools,
    browser,
  });
  expect(readdirSync(folder).sort()).toEqual(["Local Storage", "Preferences"]);
  rmSync(profile, { recursive: true });
});

test("only a browser that still runs keeps its lock: one from another machine would hold up the window", async () => {
  const profile = mkdtempSync(join(tmpdir(), "zelk-profile-"));
  const lock = join(profile, "SingletonLock");
  symlinkSync(`machine-${process.pid}`, lock);
  await prepareProfile(profile, "http://127.0.0.1:1/");
  expect(readdirSync(profile)).toContain("SingletonLock");
  rmSync(lock);
  // No process has so high a number.
  symlinkSync("old-laptop-99999999", lock);
  await prepareProfile(profile, "http://127.0.0.1:1/");
  expect(readdirSync(profile)).not.toContain("SingletonLock");
  rmSync(profile, { recursive: true });
});
