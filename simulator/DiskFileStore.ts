import { execFile } from "node:child_process";
import { constants } from "node:fs";
import { mkdir, open, readFile, rename, rm, writeFile } from "node:fs/promises";
import { dirname } from "node:path";
import type { FileStore } from "./core/FileStore.ts";

export class DiskFileStore implements FileStore {
  async read(path: string): Promise<Uint8Array | null> {
    try {
      return await readFile(path);
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === "ENOENT") return null;
      throw error;
    }
  }

  async write(path: string, bytes: Uint8Array): Promise<void> {
    await mkdir(dirname(path), { recursive: true, mode: 0o700 });
    const temporary = `${path}.part`;
    await writeFile(temporary, bytes, { mode: 0o600 });
    await rename(temporary, path);
  }

  async writePart(path: string, bytes: Uint8Array, offset: number): Promise<void> {
    await mkdir(dirname(path), { recursive: true, mode: 0o700 });
    // Neither emptied nor moved to its end, as the usual ways to open a file for writing do.
    const file = await open(path, constants.O_WRONLY | constants.O_CREAT, 0o600);
    try {
      await file.write(bytes, 0, bytes.length, offset);
    } finally {
      await file.close();
    }
  }

  async remove(path: string): Promise<void> {
    await rm(path, { force: true });
  }

  firstPicture(path: string): Promise<Uint8Array | null> {
    const options = ["-loglevel", "error", "-i", `file:${path}`, ..."-frames:v 1 -f mjpeg -".split(" ")];
    return new Promise((resolve) => {
      execFile("ffmpeg", options, { encoding: "buffer", maxBuffer: 16_777_216 }, (error, picture) =>
        resolve(error ? null : picture),
      );
    });
  }
}
