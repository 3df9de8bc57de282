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
    const exists = await files.exists(databaseFile);
    if (exists && isMalformedDatabase(await files.readBytes(databaseFile, 64))) {
      debugLog(`🔑 [Zelk] quarantining malformed restored session slot ${slot}`);
      if (slot === 0) await files.rename(databaseFile, `${databaseFile}.malformed-session-string`);
      else await files.delete(directories.database(slot));
    } else if (!exists && slot !== 0) {
      debugLog(`🔑 [Zelk] removing incomplete account slot ${slot}`);
      await files.delete(directories.database(slot));
    } else {
      kept.push(slot);
    }
  }
  return kept.length > 0 ? kept : [0];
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
