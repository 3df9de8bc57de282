import type { FileService } from "../../src/platform/Platform.ts";
import type { FileStore } from "../core/FileStore.ts";

/** Lets the simulator keep its databases where the program looks for them. */
export function storeOnFiles(files: FileService): FileStore {
  return {
    read: async (path) => ((await files.exists(path)) ? files.readBytes(path) : null),
    write: (path, bytes) => files.write(path, bytes),
    remove: (path) => files.delete(path),
  };
}
