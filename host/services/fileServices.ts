import { lstat, mkdir, open, readdir, rename, rm, stat } from "node:fs/promises";
import { join } from "node:path";
import type { FileEntry, HostServices } from "../../protocol/HostServices.ts";
import { writeFileSafely } from "../writeFileSafely.ts";
import type { PathGuard } from "./PathGuard.ts";

type FileServices = Pick<HostServices, Extract<keyof HostServices, `files.${string}`>>;

export function fileServices(guard: PathGuard): FileServices {
  return {
    "files.exists": async (path) => (await unlessAbsent(stat(guard.check(path)))) !== null,

    "files.list": async (path) => {
      const directory = guard.check(path);
      const names = (await unlessAbsent(readdir(directory))) ?? [];
      const entries = await Promise.all(names.map((name) => describe(directory, name)));
      return entries.filter((entry) => entry !== null);
    },

    "files.read": async (path, length) => {
      const file = await open(guard.check(path), "r");
      try {
        if (length === undefined) return await file.readFile();
        const { buffer, bytesRead } = await file.read(Buffer.alloc(length), 0, length, 0);
        return buffer.subarray(0, bytesRead);
      } finally {
        await file.close();
      }
    },

    "files.write": (path, content) => writeFileSafely(guard.checkEntry(path), content),

    "files.rename": (from, to) => rename(guard.checkEntry(from), guard.checkEntry(to)),

    "files.makeDirectory": async (path) => {
      await mkdir(guard.check(path), { recursive: true, mode: 0o700 });
    },

    "files.delete": (path) => rm(guard.checkEntry(path), { recursive: true, force: true }),
  };
}

async function describe(directory: string, name: string): Promise<FileEntry | null> {
  const entry = await unlessAbsent(lstat(join(directory, name)));
  return entry && { name, isDirectory: entry.isDirectory(), size: entry.size, modifiedMs: entry.mtimeMs };
}

/** Null when there is no such entry, which may also have gone a moment ago. */
async function unlessAbsent<T>(result: Promise<T>): Promise<T | null> {
  try {
    return await result;
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === "ENOENT") return null;
    throw error;
  }
}
