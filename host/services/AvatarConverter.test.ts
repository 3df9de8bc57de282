import { execFileSync } from "node:child_process";
import { mkdirSync, mkdtempSync, rmSync, statSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, expect, test, vi } from "vitest";
import { DataDirectory } from "../DataDirectory.ts";
import { findProgram } from "../window/browser.mjs";
import { AvatarConverter } from "./AvatarConverter.ts";

const root = mkdtempSync(join(tmpdir(), "zelk-avatars-"));
const data = new DataDirectory(root);
mkdirSync(data.support, { recursive: true });
mkdirSync(data.temporary, { recursive: true });
afterAll(() => rmSync(root, { recursive: true }));
const converter = new AvatarConverter(data);

test.skipIf(!findProgram("ffmpeg"))("makes a short, silent, square and small film of any video", async () => {
  const source = join(data.temporary, "noise.mkv");
  // Noise is the worst that can be compressed.
  const film =
    "-f lavfi -i nullsrc=s=320x180:d=12,geq=random(1)*255:128:128 -f lavfi -i sine=d=12 -c:v mpeg4 -q:v 5";
  execFileSync("ffmpeg", ["-loglevel", "error", ...film.split(" "), source]);
  const answer = await converter.convert(source);
  if (!("path" in answer)) throw new Error(answer.failure);
  expect(statSync(answer.path).size).toBeLessThanOrEqual(2_000_000);
  const question = "-v error -show_entries stream=codec_name,width,height:format=duration -of json";
  const { streams, format } = JSON.parse(
    execFileSync("ffprobe", [...question.split(" "), answer.path], { encoding: "utf8" }),
  );
  expect(streams).toEqual([{ codec_name: "h264", width: 640, height: 640 }]);
  expect(Number(format.duration)).toBeLessThanOrEqual(10);
});

test("says why there is none", async () => {
  const broken = join(data.temporary, "broken.mp4");
  writeFileSync(broken, "nothing");
  for (const path of ["/etc/passwd", "-version"])
    expect(await converter.convert(path)).toEqual({ failure: "unreadable" });
  vi.stubEnv("PATH", root);
  expect(await converter.convert(broken)).toEqual({ failure: "noConverter" });
  vi.unstubAllEnvs();
  if (findProgram("ffmpeg")) expect(await converter.convert(broken)).toEqual({ failure: "unreadable" });
});
