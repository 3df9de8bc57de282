import type { message } from "../../protocol/generated/td.ts";
import type { TdUpdate } from "./TdUpdate.ts";

/**
 * After a long pause TDLib doesn't tell of each message that was missed: it takes a chat's last message back, then
 * tells of the newest as of any other. This is the one place that knows that sign.
 */
export class SkippedMessages {
  private readonly chats = new Set<number>();
  /** The newest message that was told of each chat. */
  private readonly newest = new Map<number, number>();

  /** What the program hears in place of an update. */
  mark(update: TdUpdate): readonly TdUpdate[] {
    if (update["@type"] === "updateChatLastMessage" && !update.last_message) this.chats.add(update.chat_id);
    const message = messageOf(update);
    // What the user is sending has no place in the history yet.
    if (!message || message.sending_state) return [update];
    const { chat_id, id } = message;
    const newest = this.newest.get(chat_id) ?? 0;
    this.newest.set(chat_id, Math.max(newest, id));
    // A message that was just sent takes its place in the same way.
    if (!this.chats.delete(chat_id) || id <= newest) return [update];
    return [{ "@type": "zelkMessagesSkipped", chat_id, next_message_id: id }, update];
  }
}

function messageOf(update: TdUpdate): message | undefined {
  switch (update["@type"]) {
    case "updateNewMessage":
    case "updateMessageSendSucceeded":
      return update.message;
    case "updateChatLastMessage":
      return update.last_message;
  }
}
