import type { TelegramClock } from "../../../tdlib/TelegramClock.ts";
import type { OutboxEntry } from "./OutboxEntry.ts";

/** Not for later, or its time has come. */
export function isDue({ sendDate }: OutboxEntry, { now }: TelegramClock): boolean {
  return sendDate === undefined || sendDate <= now;
}
