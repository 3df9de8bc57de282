import type * as td from "../../protocol/generated/td.ts";
import type { Chat } from "../../simulator/state/Chat.ts";

/** What the user wrote in a chat since the walk began, the newest first. */
export const ownMessages = ({ messages }: Chat): readonly td.message[] =>
  messages.written.filter(({ is_outgoing, date }) => is_outgoing && date >= walkStart).reverse();

/** Seconds since 1970. */
export const walkStart = Date.UTC(2026, 0, 5, 9) / 1000;
