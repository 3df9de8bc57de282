import type { DataDirectory } from "../DataDirectory.ts";
import type { SessionKeeper } from "../session/SessionKeeper.ts";
import type { PartSource } from "./sendStream.ts";
import { servedFile } from "./servedFiles.ts";

/** The bytes of a file that the page streams under this name. */
export function partSource(data: DataDirectory, sessions: SessionKeeper, stream: string): PartSource {
  return async (start, end, signal) => {
    const part = await sessions.wantPart(stream, start, end, signal);
    // A file that has moved meanwhile is asked for again.
    return part && { path: (await servedFile(data, part.path)) ?? "", length: part.length };
  };
}
