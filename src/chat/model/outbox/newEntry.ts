import type { TelegramClock } from "../../../tdlib/TelegramClock.ts";
import type { OutboxEntry, OutboxPart } from "./OutboxEntry.ts";

/** What the user sends now. */
export function newEntry(
  { now }: TelegramClock,
  parts: readonly OutboxPart[],
  options: Partial<Omit<OutboxEntry, "date" | "parts" | "state">> = {},
): OutboxEntry {
  return {
    stars: 0,
    ...options,
    parts: [...parts],
    date: now,
    state: "waiting",
  };
}
