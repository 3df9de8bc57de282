import { expect, test } from "vitest";
import { SnapshotPreferences } from "./Preferences.ts";
import { PrefsMigration } from "./PrefsMigration.ts";

test.each([
  ["zelk.proxy.port", "tovrel.proxy.port"],
  ["fontScale", "tovrel.fontScale"],
  ["tovrel.proxy.port", "tovrel.proxy.port"],
])("the legacy key of %s is %s", (key, legacy) => {
  expect(PrefsMigration.legacyKey(key)).toBe(legacy);
});

test("a legacy value is read and copied, unless the current key has one", () => {
  const prefs = new SnapshotPreferences({
    "tovrel.ghostMode.enabled": true,
    "zelk.proxy.port": 1,
    "tovrel.proxy.port": 2,
  });
  expect(PrefsMigration.containsKey(prefs, "zelk.ghostMode.enabled")).toBe(true);
  expect(PrefsMigration.getBool(prefs, "zelk.ghostMode.enabled")).toBe(true);
  expect(prefs.getBool("zelk.ghostMode.enabled")).toBe(true);
  expect(prefs.containsKey("tovrel.ghostMode.enabled")).toBe(true);
  expect(PrefsMigration.getInt(prefs, "zelk.proxy.port")).toBe(1);
  expect(PrefsMigration.getString(prefs, "zelk.absent")).toBeUndefined();
});
