import { execFileSync } from "node:child_process";
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, expect, test } from "vitest";
import { DataDirectory } from "../DataDirectory.ts";
import { findProgram } from "../window/browser.mjs";
import { SoundConverter } from "./SoundConverter.ts";

const root = mkdtempSync(join(tmpdir(), "zelk-sounds-"));
const data = new DataDirectory(root);
mkdirSync(data.support, { recursive: true });
mkdirSync(data.temporary, { recursive: true });
afterAll(() => rmSync(root, { recursive: true }));

test.skipIf(!findProgram("ffmpeg"))("turns a sound into one that browsers play, once", async () => {
  const source = join(data.temporary, "song.m4a");
  const tone = "-loglevel error -f lavfi -i sine=duration=1 -c:a alac";
  execFileSync("ffmpeg", [...tone.split(" "), source]);
  const converter = new SoundConverter(data);
  const [first, second] = await Promise.all([converter.convert(source), converter.convert(source)]);
  expect(second).toBe(first);
  expect(readFileSync(first!).toString("latin1", 0, 4)).toBe("fLaC");
});

test("gives nothing for what is no sound, or isn't a received file", async () => {
  const converter = new SoundConverter(data);
  writeFileSync(join(data.temporary, "broken.amr"), "nothing");
  for (const path of [join(data.temporary, "broken.amr"), "/etc/passwd", "-version"])
    expect(await converter.convert(path)).toBeNull();
});
