import type { Message } from "../../../../protocol/generated/td.ts";

/** Telegram refused it, and TDLib keeps it. */
export const hasFailed = ({ sending_state }: Pick<Message, "sending_state">): boolean =>
  sending_state?.["@type"] === "messageSendingStateFailed";
