import { mkdirSync, mkdtempSync, readdirSync, rmSync, utimesSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test } from "vitest";
import { DataDirectory } from "./DataDirectory.ts";

test("a start removes temporary files that are older than a week, and no others", () => {
  const data = new DataDirectory(mkdtempSync(join(tmpdir(), "zelk-data-")));
  const daysAgo = (days: number) => new Date(Date.now() - days * 24 * 60 * 60 * 1000);
  for (const days of [0, 6, 8]) {
    const folder = join(data.temporary, `upload-${days}`);
    mkdirSync(folder);
    writeFileSync(join(folder, "trip.jpg"), "");
    utimesSync(folder, daysAgo(days), daysAgo(days));
  }
  data.removeOldTemporary();
  expect(readdirSync(data.temporary).sort()).toEqual(["upload-0", "upload-6"]);
  rmSync(data.root, { recursive: true });
});
