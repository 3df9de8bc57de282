/*
 * Adapts the program's file service to the store that the simulator writes to. A partial write
 * becomes a read of the whole file, a change in memory and a write of the whole file; a missing
 * file starts out empty.
 */
import type { FileService } from "../../src/platform/Platform.ts";
import { type FileStore, MemoryFileStore } from "../core/FileStore.ts";

/** Lets the simulator keep its databases where the program looks for them. */
export function storeOnFiles(files: FileService): FileStore {
  const read = async (path: string) => ((await files.exists(path)) ? files.readBytes(path) : null);
  return {
    read,
    write: (path, bytes) => files.write(path, bytes),
    writePart: async (path, bytes, offset) => {
      const parts = new MemoryFileStore();
      await parts.write(path, (await read(path)) ?? new Uint8Array());
      await parts.writePart(path, bytes, offset);
      await files.write(path, (await parts.read(path))!);
    },
    remove: (path) => files.delete(path),
  };
}
