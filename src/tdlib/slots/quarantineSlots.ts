import { debugLog } from "../../base/debugLog.ts";
import type { FileService } from "../../platform/Platform.ts";
import type { SlotDirectories } from "./SlotDirectories.ts";

/**
 * The slots that can be opened. One whose database never came to be is dropped, and so is one whose
 * database would make the library abort the whole process.
 */
export async function quarantineSlots(
  slots: readonly number[],
  directories: SlotDirectories,
  files: FileService,
): Promise<number[]> {
  const kept: number[] = [];
  for (const slot of slots) {
    const databaseFile = directories.databaseFile(slot);
    const start = await startOf(databaseFile, files);
    if (start && isMalformedDatabase(start)) {
      debugLog(`🔑 [Zelk] quarantining malformed restored session slot ${slot}`);
      if (slot === 0) await files.rename(databaseFile, `${databaseFile}.malformed-session-string`);
      else await files.delete(directories.database(slot));
    } else if (!start && slot !== 0) {
      debugLog(`🔑 [Zelk] removing incomplete account slot ${slot}`);
      await files.delete(directories.database(slot));
    } else {
      kept.push(slot);
    }
  }
  return kept.length > 0 ? kept : [0];
}

/** Null when there is no such file. Of one that can't be read, as another user's, the library says so for its account alone. */
async function startOf(file: string, files: FileService): Promise<Uint8Array | null> {
  try {
    return (await files.exists(file)) ? await files.readBytes(file, 64) : null;
  } catch {
    return new Uint8Array();
  }
}

/** Early restored sessions were written with an event type that the library doesn't know. */
function isMalformedDatabase(start: Uint8Array): boolean {
  return (
    start.length >= 33 &&
    start[14] === 40 &&
    start[15] === 42 &&
    String.fromCharCode(...start.subarray(29, 33)) === "auth"
  );
}
