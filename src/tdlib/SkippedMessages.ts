import type { TdUpdate } from "./TdUpdate.ts";

/**
 * After a long pause TDLib doesn't tell of each message that was missed: it takes a chat's last message back, then
 * tells of the newest as of any other. This is the one place that knows that sign.
 */
export class SkippedMessages {
  private readonly chats = new Set<number>();

  /** What the program hears in place of an update. */
  mark(update: TdUpdate): readonly TdUpdate[] {
    const message =
      update["@type"] === "updateNewMessage"
        ? update.message
        : update["@type"] === "updateChatLastMessage"
          ? update.last_message
          : undefined;
    if (update["@type"] === "updateChatLastMessage" && !message) this.chats.add(update.chat_id);
    // What the user is sending has no place in the history yet.
    if (!message || message.sending_state || !this.chats.delete(message.chat_id)) return [update];
    return [
      { "@type": "zelkMessagesSkipped", chat_id: message.chat_id, next_message_id: message.id },
      update,
    ];
  }
}
