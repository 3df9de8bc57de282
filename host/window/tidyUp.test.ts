import { mkdirSync, mkdtempSync, readdirSync, rmSync, symlinkSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { beforeEach, expect, onTestFinished, test } from "vitest";
import { PreferenceStore } from "../services/PreferenceStore.ts";
import { tidyUp } from "./tidyUp.ts";

const taken = { "miniApps.isStorageTaken": true };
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

test.each([
  { name: "no mini app was opened", values: {} as Record<string, boolean | string>, expected: settings },
  {
    name: "its account is there",
    values: { ...taken, "account.3.miniApps.hasStorage": true },
    expected: settings,
  },
  { name: "its account has left", values: { ...taken, "account.4.word": "x" }, expected: ["Preferences"] },
])("what web pages stored when $name", async ({ values, expected }) => {
  await preferences.write(values);
  await tidyUp(profile, preferences);
  expect(left()).toEqual(expected);
  expect(preferences.snapshot()["miniApps.isStorageTaken"]).toBe(
    expected.length > 1 ? values["miniApps.isStorageTaken"] : undefined,
  );
});

test("a browser that still runs keeps its files", async () => {
  await preferences.write(taken);
  symlinkSync(`machine-${process.pid}`, join(profile, "SingletonLock"));
  await tidyUp(profile, preferences);
  expect(left()).toEqual(["Local Storage", "Preferences", "Sessions"]);
});
