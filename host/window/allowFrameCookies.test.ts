import { mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test } from "vitest";
import { allowFrameCookies } from "./allowFrameCookies.ts";

test("changes one setting of the browser, and keeps all others", async () => {
  const profile = mkdtempSync(join(tmpdir(), "zelk-profile-"));
  const file = join(profile, "Default", "Preferences");
  const read = () => JSON.parse(readFileSync(file, "utf8"));
  await allowFrameCookies(profile);
  expect(read()).toEqual({ profile: { cookie_controls_mode: 0 } });
  writeFileSync(file, '{"zoom":2,"profile":{"name":"Zelk","cookie_controls_mode":1}}');
  await allowFrameCookies(profile);
  expect(read()).toEqual({ zoom: 2, profile: { name: "Zelk", cookie_controls_mode: 0 } });
  rmSync(profile, { recursive: true });
});
