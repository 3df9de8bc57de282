import {
  cpSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  readlinkSync,
  rmSync,
  symlinkSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, onTestFinished, test } from "vitest";
import { holdProfile } from "../../test/support/holdProfile.ts";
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

test("only a browser that has the profile open keeps its lock: another one would hold up the window", async () => {
  const profile = mkdtempSync(join(tmpdir(), "zelk-profile-"));
  const copy = mkdtempSync(join(tmpdir(), "zelk-profile-"));
  onTestFinished(() => {
    for (const folder of [profile, copy]) rmSync(folder, { recursive: true });
  });
  holdProfile(profile);
  cpSync(profile, copy, { recursive: true, verbatimSymlinks: true });
  for (const folder of [profile, copy]) await prepareProfile(folder, "http://127.0.0.1:1/");
  expect([profile, copy].map((folder) => readdirSync(folder).includes("SingletonLock"))).toEqual([
    true,
    false,
  ]);
});

test("a browser that is just starting keeps its lock, though the user started the program twice", async () => {
  const profile = mkdtempSync(join(tmpdir(), "zelk-profile-"));
  onTestFinished(() => rmSync(profile, { recursive: true }));
  holdProfile(profile);
  const lock = join(profile, "SingletonLock");
  const owner = readlinkSync(lock);
  for (let start = 0; start < 10; start++) {
    rmSync(lock);
    const preparing = prepareProfile(profile, "http://127.0.0.1:1/");
    await new Promise(setImmediate);
    symlinkSync(owner, lock);
    await preparing;
    expect(readdirSync(profile)).toContain("SingletonLock");
  }
});
