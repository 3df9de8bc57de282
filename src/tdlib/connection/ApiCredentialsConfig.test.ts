import { expect, test } from "vitest";
import { SnapshotPreferences } from "../../platform/Preferences.ts";
import { ApiCredentialsConfig } from "./ApiCredentialsConfig.ts";

const key = (name: string) => `zelk.api_credentials.${name}`;

test.each([
  [{ [key("api_id")]: "77", [key("api_hash")]: "hash" }, 77, true],
  [{ "tovrel.api_credentials.api_id": 77, "tovrel.api_credentials.api_hash": "hash" }, 77, true],
  [{ [key("api_id")]: "", [key("api_hash")]: "hash" }, 0, false],
  [{ [key("api_id")]: "12a", [key("api_hash")]: "hash" }, 0, false],
  [{ [key("api_id")]: "77", [key("api_hash")]: "  " }, 77, false],
])("reads %o", (stored, apiId, isUsable) => {
  const prefs = new SnapshotPreferences({ [key("enabled")]: true, ...stored });
  expect(ApiCredentialsConfig.fromPrefs(prefs)).toMatchObject({ apiId, isUsable });
});

test("an unset id is stored as an empty text", async () => {
  const prefs = new SnapshotPreferences();
  await ApiCredentialsConfig.save(new ApiCredentialsConfig({ apiHash: " h " }), prefs);
  expect(prefs.get(key("api_id"))).toBe("");
  expect(ApiCredentialsConfig.fromPrefs(prefs)).toEqual(new ApiCredentialsConfig({ apiHash: "h" }));
});
