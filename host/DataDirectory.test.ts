import {
  chmodSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  rmSync,
  symlinkSync,
  utimesSync,
  writeFileSync,
} from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import { DataDirectory } from "./DataDirectory.ts";

test("a start removes temporary files that are older than a week or were only played, unless something unsent needs them", () => {
  const data = new DataDirectory(mkdtempSync(join(tmpdir(), "zelk-data-")));
  const daysAgo = (days: number) => new Date(Date.now() - days * 24 * 60 * 60 * 1000);
  for (const days of [0, 6, 8, 9]) {
    const folder = join(data.temporary, `upload-${days}`);
    mkdirSync(folder);
    writeFileSync(join(folder, "trip.jpg"), "");
    utimesSync(folder, daysAgo(days), daysAgo(days));
  }
  for (const name of ["sound-1", "film-1"]) mkdirSync(join(data.temporary, name));
  const unsent = {
    "account.0.outbox.7": JSON.stringify({ path: join(data.temporary, "upload-9/trip.jpg") }),
  };
  writeFileSync(data.preferencesFile, JSON.stringify(unsent));
  data.removeOldTemporary();
  expect(readdirSync(data.temporary).sort()).toEqual(["upload-0", "upload-6", "upload-9"]);
  rmSync(data.root, { recursive: true });
});

test("says which file belongs to another user", () => {
  const root = mkdtempSync(join(tmpdir(), "zelk-data-"));
  new DataDirectory(root);
  writeFileSync(join(root, "host.lock"), "", { mode: 0 });
  const isRoot = process.getuid?.() === 0;
  chmodSync(root, 0o777);
  for (const name of readdirSync(root).filter((entry) => entry !== "host.lock"))
    chmodSync(join(root, name), 0o777);
  // To root, all files are open.
  if (isRoot) process.seteuid!(65_534);
  try {
    expect(() => new DataDirectory(root)).toThrow(/can't be used: .*host\.lock/);
  } finally {
    if (isRoot) process.seteuid!(0);
  }
  rmSync(root, { recursive: true });
});

test("a browser from a snap gets its files where it can see them, any other beside the rest", () => {
  const home = mkdtempSync(join(tmpdir(), "zelk-home-"));
  vi.stubEnv("HOME", home);
  vi.stubEnv("ZELK_BROWSER", join(home, "chromium"));
  const data = new DataDirectory(join(home, ".local/zelk"));
  writeFileSync(join(home, "snap"), "", { mode: 0o700 });
  symlinkSync("snap", join(home, "chromium"));
  const folder = join(home, "snap/chromium/common", `zelk-${data.name}`);
  expect([data.entryPage, data.windowProfile]).toEqual([join(folder, "open.html"), join(folder, "window")]);
  rmSync(join(home, "chromium"));
  writeFileSync(join(home, "chromium"), "", { mode: 0o700 });
  expect([data.entryPage, data.windowProfile]).toEqual([
    join(data.root, "open.html"),
    join(data.root, "window"),
  ]);
  vi.unstubAllEnvs();
  rmSync(home, { recursive: true });
});
