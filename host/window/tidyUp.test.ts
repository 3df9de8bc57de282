import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { beforeEach, expect, onTestFinished, test } from "vitest";
import { holdProfile } from "../../test/support/holdProfile.ts";
import { PreferenceStore } from "../services/PreferenceStore.ts";
import { tidyUp } from "./tidyUp.ts";

const marks = { "miniApps.storages": ["a", "b"] };
const settings = ["Local Storage", "Preferences"];
let profile: string;
let preferences: PreferenceStore;

beforeEach(() => {
  profile = mkdtempSync(join(tmpdir(), "zelk-profile-"));
  onTestFinished(() => rmSync(profile, { recursive: true }));
  mkdirSync(join(profile, "Default/Sessions"), { recursive: true });
  mkdirSync(join(profile, "Default/Local Storage"));
  writeFileSync(join(profile, "Default/Preferences"), "{}");
  preferences = new PreferenceStore(join(profile, "preferences.json"));
});

const left = () => readdirSync(join(profile, "Default")).sort();

const ana = { "account.3.miniApps.storage": "a" };
const ben = { "account.4.miniApps.storage": "b" };

test.each([
  { name: "no mini app was opened", values: {}, expected: settings },
  { name: "all who opened one are there", values: { ...marks, ...ana, ...ben }, expected: settings },
  { name: "the first of them has left", values: { ...marks, ...ben }, expected: ["Preferences"] },
  { name: "another one has left", values: { ...marks, ...ana }, expected: ["Preferences"] },
  {
    name: "somebody without mini apps has left",
    values: { ...marks, ...ana, ...ben, "browserStorage.hasLeft": true },
    expected: ["Preferences"],
  },
])("what web pages stored when $name", async ({ values, expected }) => {
  await preferences.write(values);
  await tidyUp(profile, preferences, true);
  expect(left()).toEqual(expected);
  expect("miniApps.storages" in preferences.snapshot()).toBe(
    "miniApps.storages" in values && expected === settings,
  );
});

test("a page that was ended with the program finds again what it left, and the window's next end removes it", async () => {
  await preferences.write(marks);
  await tidyUp(profile, preferences, false);
  expect(left()).toEqual(settings);
  await tidyUp(profile, preferences, true);
  expect(left()).toEqual(["Preferences"]);
});

test("a browser that still runs keeps its files", async () => {
  await preferences.write(marks);
  holdProfile(profile);
  await tidyUp(profile, preferences, true);
  expect(left()).toEqual(["Local Storage", "Preferences", "Sessions"]);
});
