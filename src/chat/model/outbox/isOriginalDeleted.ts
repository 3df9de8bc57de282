import type { TdError } from "../../../tdlib/TdError.ts";
import type { OutboxPart } from "./OutboxEntry.ts";

/** Of what is forwarded, Telegram leaves out messages that were deleted meanwhile; alone, it refuses them. */
export function isOriginalDeleted({ content }: OutboxPart, { message }: Pick<TdError, "message">): boolean {
  return (
    content["@type"] === "inputMessageForwarded" &&
    /^(Message was not forwarded|MESSAGE_ID_INVALID)$/.test(message)
  );
}
