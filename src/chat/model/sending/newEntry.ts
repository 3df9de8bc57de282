import type { OutboxEntry, OutboxPart } from "./OutboxEntry.ts";

/** What the user sends now. */
export function newEntry(
  parts: readonly OutboxPart[],
  options: Partial<Omit<OutboxEntry, "date" | "parts" | "state">> = {},
): OutboxEntry {
  return {
    stars: 0,
    ...options,
    parts: [...parts],
    date: Math.floor(Date.now() / 1000),
    state: "waiting",
  };
}
