import type { MessageSender } from "../../protocol/generated/td.ts";

/** A user's id, or that of a chat, which is below 0. */
export function senderId(sender: MessageSender): number {
  return sender["@type"] === "messageSenderUser" ? sender.user_id : sender.chat_id;
}
