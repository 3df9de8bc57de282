import { chmodSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { afterAll, expect, test } from "vitest";
import { DataDirectory } from "../DataDirectory.ts";
import { GalleryFolder } from "./GalleryFolder.ts";

const home = mkdtempSync(join(tmpdir(), "zelk-home-"));
const data = new DataDirectory(join(home, "data"));
const gallery = new GalleryFolder(data, { HOME: home });
const picture = join(data.support, "tdlib/files/photos/boat.jpg");
const jpeg = Buffer.from([0xff, 0xd8, 0xff, 0xe0, 1, 2, 3]);

mkdirSync(join(data.support, "tdlib/files/photos"), { recursive: true });
writeFileSync(picture, jpeg);

afterAll(() => rmSync(home, { recursive: true }));

test("adds pictures to the album, and never replaces one", async () => {
  expect(await gallery.add(picture)).toBe("saved");
  expect(await gallery.add(picture)).toBe("saved");
  const album = join(home, "Pictures/Zelk");
  expect(readdirSync(album).sort()).toEqual(["boat (2).jpg", "boat.jpg"]);
  expect(readFileSync(join(album, "boat (2).jpg"))).toEqual(jpeg);
});

test("finds the folder that the desktop names", async () => {
  const cases = [
    ['XDG_PICTURES_DIR="$HOME/Bilder/"', "Bilder/Zelk"],
    ['XDG_PICTURES_DIR="$HOME/"', "Pictures/Zelk"],
    [`XDG_PICTURES_DIR="${home}/elsewhere"`, "elsewhere/Zelk"],
  ] as const;
  mkdirSync(join(home, ".config"));
  for (const [line, folder] of cases) {
    writeFileSync(join(home, ".config/user-dirs.dirs"), `# comment\n${line}\n`);
    rmSync(join(home, folder), { recursive: true, force: true });
    await gallery.add(picture);
    expect(readdirSync(join(home, folder))).toEqual(["boat.jpg"]);
  }
});

test("takes only pictures, and only the program's own files", async () => {
  const text = join(data.temporary, "note.jpg");
  writeFileSync(text, "no picture");
  writeFileSync(join(data.support, "tdlib/td.binlog"), jpeg);
  writeFileSync(join(home, "private.jpg"), jpeg);
  expect(await gallery.add(text)).toBe("unsupportedFormat");
  for (const path of [
    join(data.support, "tdlib/td.binlog"),
    join(home, "private.jpg"),
    "boat.jpg",
    `${picture}x`,
  ])
    expect(await gallery.add(path)).toBe("missing");
});

test("says that the album can't be written to, and leaves nothing there", async () => {
  const locked = join(home, "elsewhere");
  rmSync(locked, { recursive: true });
  writeFileSync(locked, "");
  await expect(gallery.add(picture)).rejects.toThrow();
  rmSync(locked);
  mkdirSync(join(locked, "Zelk"), { recursive: true });
  chmodSync(join(locked, "Zelk"), 0o500);
  // The administrator may write everywhere.
  if (process.getuid?.() !== 0) expect(await gallery.add(picture)).toBe("accessDenied");
  expect(readdirSync(join(locked, "Zelk")).filter((name) => name.startsWith("."))).toEqual([]);
  chmodSync(join(locked, "Zelk"), 0o700);
});
