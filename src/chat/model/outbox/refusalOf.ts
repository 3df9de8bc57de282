import type { Message } from "../../../../protocol/generated/td.ts";
import { TdError } from "../../../tdlib/TdError.ts";

/** Why TDLib keeps a message as a failed one. If that `isPassing`, TDLib only gave up on it: Telegram may have it. */
export function refusalOf({ sending_state }: Pick<Message, "sending_state">): TdError | undefined {
  return sending_state?.["@type"] === "messageSendingStateFailed"
    ? TdError.from(sending_state.error)
    : undefined;
}
