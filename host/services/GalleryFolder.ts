import { randomBytes } from "node:crypto";
import { createReadStream } from "node:fs";
import { type FileHandle, mkdir, open, readFile, rename, rm } from "node:fs/promises";
import { homedir } from "node:os";
import { isAbsolute, join, parse } from "node:path";
import type { GalleryAnswer } from "../../protocol/NativeChannels.ts";
import type { DataDirectory } from "../DataDirectory.ts";
import { servedFile } from "../server/servedFiles.ts";
import { unfinishedSuffix } from "../writeFileSafely.ts";

const album = "Zelk";

const refusals: Readonly<Record<string, GalleryAnswer>> = {
  EACCES: "accessDenied",
  EPERM: "accessDenied",
  EROFS: "accessDenied",
  ENOSPC: "notEnoughSpace",
  EDQUOT: "notEnoughSpace",
};

/** By what such a file begins with; dots stand for any byte. */
const formats: readonly (readonly [RegExp, string])[] = [
  [/^\xff\xd8\xff/, ".jpg"],
  [/^\x89PNG\r\n.\n/, ".png"],
  [/^GIF8[79]a/, ".gif"],
  [/^RIFF.{4}WEBP/s, ".webp"],
  [/^.{4}ftypavi[fs]/s, ".avif"],
  [/^.{4}ftyp(hei[cx]|mif1)/s, ".heic"],
];

/** The program's album among the user's pictures. */
export class GalleryFolder {
  constructor(
    private readonly data: DataDirectory,
    private readonly environment: NodeJS.ProcessEnv = process.env,
  ) {}

  /** Copies one of the program's own files there. Pictures that are there already stay as they are. */
  async add(path: string): Promise<GalleryAnswer> {
    const source = isAbsolute(path) ? await servedFile(this.data, path) : null;
    if (!source) return "missing";
    try {
      const ending = await endingOf(source);
      if (!ending) return "unsupportedFormat";
      const folder = join(await this.picturesFolder(), album);
      await mkdir(folder, { recursive: true });
      await copyInto(folder, parse(source).name.replace(/^\.+/, "") || album, ending, source);
      return "saved";
    } catch (error) {
      const refusal = refusals[(error as NodeJS.ErrnoException).code ?? ""];
      if (!refusal) throw error;
      return refusal;
    }
  }

  /** Where the desktop keeps pictures. A folder switched off is set to the home directory itself. */
  private async picturesFolder(): Promise<string> {
    const home = this.environment.HOME || homedir();
    const settings = join(this.environment.XDG_CONFIG_HOME || join(home, ".config"), "user-dirs.dirs");
    const text = await readFile(settings, "utf8").catch(() => "");
    const named = /^\s*XDG_PICTURES_DIR="(.*)"/m.exec(text)?.[1]?.replace(/^\$HOME(?=\/|$)/, home);
    const folder = named?.replace(/\/+$/, "");
    return folder && isAbsolute(folder) && folder !== home ? folder : join(home, "Pictures");
  }
}

async function endingOf(file: string): Promise<string | undefined> {
  const handle = await open(file, "r");
  try {
    const { buffer, bytesRead } = await handle.read(Buffer.alloc(16), 0, 16, 0);
    const start = buffer.toString("latin1", 0, bytesRead);
    return formats.find(([beginning]) => beginning.test(start))?.[1];
  } finally {
    await handle.close();
  }
}

/** The picture gets its name only when all of it is on the disk. */
async function copyInto(folder: string, name: string, ending: string, source: string): Promise<void> {
  const unfinished = join(folder, `.${randomBytes(6).toString("hex")}${unfinishedSuffix}`);
  try {
    const copy = await open(unfinished, "wx");
    try {
      for await (const part of createReadStream(source)) await copy.writeFile(part);
      await copy.sync();
    } finally {
      await copy.close();
    }
    const taken = await takeName(folder, name, ending);
    try {
      await rename(unfinished, taken);
    } catch (error) {
      await rm(taken, { force: true });
      throw error;
    }
  } catch (error) {
    await rm(unfinished, { force: true });
    throw error;
  }
}

/** An empty file under a name that nobody had. */
async function takeName(folder: string, name: string, ending: string): Promise<string> {
  for (let number = 1; ; number++) {
    const path = join(folder, number === 1 ? `${name}${ending}` : `${name} (${number})${ending}`);
    const file: FileHandle | null = await open(path, "wx").catch((error) => {
      if (error.code === "EEXIST") return null;
      throw error;
    });
    if (!file) continue;
    await file.close();
    return path;
  }
}
