import type { MessageSender } from "../../../../protocol/generated/td.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { TdError } from "../../../tdlib/TdError.ts";

/** Who wrote a message, as requests take it. */
export function senderOf({ senderId }: ChatMessage): MessageSender {
  if (senderId === undefined) throw new TdError(0, "Missing message sender");
  return senderId > 0
    ? { "@type": "messageSenderUser", user_id: senderId }
    : { "@type": "messageSenderChat", chat_id: senderId };
}
