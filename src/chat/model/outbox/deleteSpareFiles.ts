import { reportError } from "../../../base/reportError.ts";
import { deleteTemporary } from "../../../platform/deleteTemporary.ts";
import { localPaths } from "../sending/localContent.ts";
import { pickedPaths } from "../sending/mediaParts.ts";
import type { OutboxEntry } from "./OutboxEntry.ts";

/** Deletes files that were made for something to be sent, unless something else that waits needs them. */
export function deleteSpareFiles(
  paths: readonly string[],
  { entries }: { readonly entries: readonly OutboxEntry[] },
): void {
  const used = entries.flatMap(({ parts }) =>
    parts.flatMap((part) => [...localPaths(part.content), ...pickedPaths(part)]),
  );
  for (const path of new Set(paths)) if (!used.includes(path)) void deleteTemporary(path).catch(reportError);
}
