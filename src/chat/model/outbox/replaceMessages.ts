import type { OutboxEntry } from "./OutboxEntry.ts";

/** From here on an entry isn't what TDLib made of it, but takes the place of that. */
export function replaceMessages(entry: OutboxEntry): void {
  for (const part of entry.parts) {
    part.replaces = part.failedId;
    part.id = undefined;
    part.failedId = undefined;
  }
}
