import type { OutboxEntry } from "./OutboxEntry.ts";

/** What TDLib has of it, or still has to delete. */
export const messagesOf = ({ parts }: OutboxEntry): readonly number[] =>
  parts.flatMap(({ id, failedId, replaces }) => failedId ?? id ?? replaces ?? []);
