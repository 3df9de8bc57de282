import { TdError } from "../../../tdlib/TdError.ts";
import type { TdAnswer } from "../../../tdlib/TdObject.ts";

/** TDLib answers with nothing in the place of a message that it didn't forward. */
export function checkForwarded({ messages }: TdAnswer<"forwardMessages">): void {
  if ((messages as readonly unknown[]).includes(null)) throw new TdError(400, "Message can't be forwarded");
}
