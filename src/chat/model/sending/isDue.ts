import type { OutboxEntry } from "./OutboxEntry.ts";

/** Not for later, or its time has come. */
export function isDue({ sendDate }: OutboxEntry): boolean {
  return sendDate === undefined || sendDate * 1000 <= Date.now();
}
