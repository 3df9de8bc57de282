import { chmodSync, existsSync, mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { basename, join } from "node:path";
import { pathToFileURL } from "node:url";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import { DataDirectory } from "../DataDirectory.ts";
import { Clipboard } from "./Clipboard.ts";

const root = mkdtempSync(join(tmpdir(), "zelk-clipboard-"));
const data = new DataDirectory(join(root, "data"));
const { PATH } = process.env;

/** A stand-in for "xclip" that gives the file with the target's name. */
beforeAll(() => {
  const script = `#!/bin/sh\nexec cat "${root}/targets/$(echo "$5" | tr / _)"\n`;
  writeFileSync(join(root, "xclip"), script);
  chmodSync(join(root, "xclip"), 0o755);
  process.env.PATH = `${root}:${PATH}`;
});
afterAll(() => {
  process.env.PATH = PATH;
  rmSync(root, { recursive: true });
});

const folder = join(root, "my pictures");
const notes = join(folder, "notes 1%.txt");
mkdirSync(folder);
writeFileSync(notes, "notes");
const strange = ["file:///gone.txt", "file:///x%2F..", "file:///%zz"];
const list = ["copy", ...strange, pathToFileURL(folder), pathToFileURL(notes)].join("\n");

test.each<[string, Record<string, string>, [name: string, content: string][]]>([
  [
    "files, whatever picture comes with them",
    { "x-special/gnome-copied-files": list, "image/png": "p" },
    [["notes 1%.txt", "notes"]],
  ],
  ["a picture", { "image/jpeg": "jpeg" }, [["image.jpg", "jpeg"]]],
  ["nothing of a text", { UTF8_STRING: "text" }, []],
])("copies %s", async (_, targets, expected) => {
  hold(targets);
  const copies = await new Clipboard(data).read();
  expect(copies.map(({ path }) => [basename(path), readFileSync(path, "utf8")])).toEqual(expected);
});

test("says that a file can't be copied, and leaves nothing of it", async () => {
  hold({ "text/uri-list": pathToFileURL(notes).href });
  const upload = join(root, "upload");
  const newUpload = vi.spyOn(data, "newUpload").mockResolvedValueOnce(join(upload, "notes"));
  // Nothing can be written there.
  mkdirSync(join(upload, "notes"), { recursive: true });
  await expect(new Clipboard(data).read()).rejects.toThrow();
  expect(newUpload).toHaveBeenCalled();
  expect(existsSync(upload)).toBe(false);
});

function hold(targets: Record<string, string>): void {
  rmSync(join(root, "targets"), { recursive: true, force: true });
  mkdirSync(join(root, "targets"));
  writeFileSync(join(root, "targets/TARGETS"), Object.keys(targets).join("\n"));
  for (const [target, content] of Object.entries(targets))
    writeFileSync(join(root, "targets", target.replace("/", "_")), content);
}
