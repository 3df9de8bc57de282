import { mkdirSync, mkdtempSync, readdirSync, rmSync, utimesSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test } from "vitest";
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
