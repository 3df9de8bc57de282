import type { ChatKind } from "./ChatKind.ts";
import type { ChatMessage } from "./ChatMessage.ts";
import type { TdFileRef } from "./TdFileRef.ts";

/** One row of a chat list. A change makes a new record: `{ ...chat, unreadCount: 0 }`. */
export interface ChatSummary {
  readonly chatId: number;
  readonly title: string;
  readonly lastMessageText: string;
  readonly lastMessageId: number;
  readonly lastMessageDate: number;
  readonly unreadCount: number;
  readonly lastReadInboxMessageId: number;
  /** The order in the main list, highest first; 0 when the chat isn't in it. */
  readonly mainOrder: bigint;
  /** By its own setting, or by that for all chats of its kind. */
  readonly isMuted: boolean;
  readonly kind: ChatKind;
  readonly photo?: TdFileRef;
  readonly lastSenderName?: string;
  readonly isPinned: boolean;
  readonly archiveOrder: bigint;
  readonly isMarkedAsUnread: boolean;
  readonly draftText: string;
  /** The other user of a private or secret chat. */
  readonly userId?: number;
  readonly peerIsPremium: boolean;
  readonly peerIsBot: boolean;
  readonly peerHasMainWebApp: boolean;
  /** -1 for none. */
  readonly peerAccentColorId: number;
  /** 0 for none. */
  readonly peerEmojiStatusId: bigint;
  readonly viewAsTopics: boolean;
  /** A channel in which the user may publish. */
  readonly canPublish: boolean;
  readonly lastMessage?: ChatMessage;
  readonly isProxySponsored: boolean;
  readonly isSavedMessages: boolean;
}

export const ChatSummary = {
  /** A summary made by hand; whatever isn't given takes its neutral value. */
  create(fields: Pick<ChatSummary, "chatId" | "title"> & Partial<ChatSummary>): ChatSummary {
    return {
      lastMessageText: "",
      lastMessageId: 0,
      lastMessageDate: 0,
      unreadCount: 0,
      lastReadInboxMessageId: 0,
      mainOrder: 0n,
      isMuted: false,
      kind: "unknown",
      isPinned: false,
      archiveOrder: 0n,
      isMarkedAsUnread: false,
      draftText: "",
      peerIsPremium: false,
      peerIsBot: false,
      peerHasMainWebApp: false,
      peerAccentColorId: -1,
      peerEmojiStatusId: 0n,
      viewAsTopics: false,
      canPublish: false,
      isProxySponsored: false,
      isSavedMessages: false,
      ...fields,
    };
  },
};
