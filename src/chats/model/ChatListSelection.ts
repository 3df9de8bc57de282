import type { ChatSummary } from "../../records/ChatSummary.ts";
import { chatDisplayTitle } from "./chatDisplayTitle.ts";

/** The chat that is shown beside the list. */
export interface ChatListSelection {
  readonly chatId: number;
  readonly title: string;
  /** Only this topic of a forum. */
  readonly topicId?: number;
  /** The row that it was chosen from. */
  readonly summary?: ChatSummary;
  /** The message to show first. */
  readonly messageId?: number;
}

export const ChatListSelection = {
  fromChat(chat: ChatSummary): ChatListSelection {
    return { chatId: chat.chatId, title: chatDisplayTitle(chat), summary: chat };
  },
};
