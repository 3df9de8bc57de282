import { reportError } from "../../../base/reportError.ts";
import { deleteTemporary } from "../../../platform/deleteTemporary.ts";
import { localPaths } from "../sending/localContent.ts";
import { pickedPaths } from "../sending/mediaParts.ts";
import type { OutboxList } from "./OutboxList.ts";

/**
 * Deletes files that were made for something to be sent, unless something else that waits needs them, or did when it was
 * last on the disk.
 */
export async function deleteSpareFiles(paths: readonly string[], list: OutboxList): Promise<void> {
  if (paths.length === 0) return;
  await list.whenSaved();
  const used = list.entries.flatMap(({ parts }) =>
    parts.flatMap((part) => [...localPaths(part.content), ...pickedPaths(part)]),
  );
  for (const path of new Set(paths)) if (!used.includes(path)) void deleteTemporary(path).catch(reportError);
}
