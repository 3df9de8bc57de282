import { execFile } from "node:child_process";
import { constants } from "node:fs";
import { copyFile, rm, stat, writeFile } from "node:fs/promises";
import { basename, dirname } from "node:path";
import { fileURLToPath } from "node:url";
import { promisify } from "node:util";
import type { CopiedFile } from "../../protocol/NativeChannels.ts";
import type { DataDirectory } from "../DataDirectory.ts";

const run = promisify(execFile);
const fileLists = ["text/uri-list", "x-special/gnome-copied-files"];
const pictures = { "image/png": "png", "image/jpeg": "jpg", "image/gif": "gif", "image/webp": "webp" };
const largestPicture = 256 * 1024 * 1024;

/** The desktop's clipboard, of which a page sees neither every list of files nor every kind of picture. */
export class Clipboard {
  constructor(private readonly data: DataDirectory) {}

  /** Private copies of the files on the clipboard, else of its picture. None without "xclip". */
  async read(): Promise<CopiedFile[]> {
    const targets = String(await this.ask("TARGETS").catch(() => "")).split("\n");
    const list = fileLists.find((type) => targets.includes(type));
    const files = list ? await this.copyFiles(String(await this.ask(list))) : [];
    if (files.length > 0) return files;
    const picture = Object.entries(pictures).find(([type]) => targets.includes(type));
    if (!picture) return [];
    const [type, extension] = picture;
    const content = await this.ask(type);
    if (content.length === 0) return [];
    const path = await this.keep(`image.${extension}`, (path) => writeFile(path, content, { mode: 0o600 }));
    return [{ path, size: content.length }];
  }

  private async copyFiles(list: string): Promise<CopiedFile[]> {
    const copies: CopiedFile[] = [];
    for (const line of list.split(/\r?\n/).filter((line) => /^file:\/\/\//.test(line))) {
      const source = pathOf(line);
      const info = await stat(source).catch(() => null);
      if (!info?.isFile()) continue;
      // Where the disk can, both share their content until one of them changes.
      const path = await this.keep(basename(source), (path) =>
        copyFile(source, path, constants.COPYFILE_FICLONE),
      );
      copies.push({ path, size: info.size });
    }
    return copies;
  }

  /** Nothing stays behind of what couldn't be written. */
  private async keep(name: string, write: (path: string) => Promise<void>): Promise<string> {
    const path = await this.data.newUpload(name);
    try {
      await write(path);
      return path;
    } catch (error) {
      await rm(dirname(path), { recursive: true, force: true });
      throw error;
    }
  }

  private async ask(target: string): Promise<Buffer> {
    const args = ["-selection", "clipboard", "-out", "-target", target];
    const limits = { encoding: "buffer", maxBuffer: largestPicture, timeout: 5000 } as const;
    return (await run("xclip", args, limits)).stdout;
  }
}

/** Empty for what is no path, such as one with an encoded slash. */
function pathOf(fileUrl: string): string {
  try {
    return fileURLToPath(fileUrl);
  } catch {
    return "";
  }
}
