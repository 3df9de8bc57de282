import type * as td from "../../../protocol/generated/td.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";

/** One row of a forum's list of topics. A change makes a new record. */
export interface ForumTopic {
  readonly chatId: number;
  /** Never 0. */
  readonly id: number;
  readonly name: string;
  /** 0 for none. */
  readonly iconCustomEmojiId: bigint;
  /** An RGB colour; 0 for none. */
  readonly iconColor: number;
  /** The topic of everything that was written without one. */
  readonly isGeneral: boolean;
  /** Only its creator and administrators may write. */
  readonly isClosed: boolean;
  readonly isHidden: boolean;
  /** The user created it. */
  readonly isOwn: boolean;
  readonly isPinned: boolean;
  /** By its own setting, or by that of the forum. */
  readonly isMuted: boolean;
  readonly unreadCount: number;
  readonly lastReadInboxMessageId: number;
  readonly lastReadOutboxMessageId: number;
  readonly lastMessage?: ChatMessage;
  /** As a list shows it: in one line, without what the user blocked. */
  readonly lastMessageText: string;
  readonly lastSenderName?: string;
  readonly draft?: td.draftMessage;
  readonly draftText: string;
}
