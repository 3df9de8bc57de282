import { TdJson } from "../../../tdlib/TdJson.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";

const names = [
  "outgoing_paid_message_star_count",
  "paid_message_star_count",
  "send_paid_message_star_count",
] as const;

/** What a message to this chat, group or user costs, wherever the object says it; 0 for nothing. */
export function paidMessageStars(object: TdObject): number {
  const parts = [object, "direct_messages_chat_topic", "paid_message_settings"] as const;
  for (const part of parts) {
    const place = typeof part === "string" ? TdJson.obj(object, part) : part;
    for (const name of names) {
      const count = place && TdJson.integer(place, name);
      if (count !== undefined) return Math.max(0, count);
    }
  }
  return 0;
}
