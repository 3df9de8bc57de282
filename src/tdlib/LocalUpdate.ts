import type { ChatList } from "../../protocol/generated/td.ts";

/** What the program tells itself on the road of TDLib's updates, before TDLib does or because TDLib never will. */
export type LocalUpdate =
  /** The program read something: by how much the list's unread counts change. */
  | {
      readonly "@type": "zelkUnreadDelta";
      readonly chat_list: ChatList;
      readonly chat_id: number;
      readonly chat_delta: number;
      readonly message_delta: number;
    }
  /**
   * Messages may be missing between those known of a chat and this one, of which TDLib tells next. It also told of nothing
   * that was changed or deleted meanwhile; but what one asks for now comes anew from Telegram.
   */
  | { readonly "@type": "zelkMessagesSkipped"; readonly chat_id: number; readonly next_message_id: number }
  /** Up to this message. What was written while Telegram was asked is still there. */
  | { readonly "@type": "zelkChatHistoryCleared"; readonly chat_id: number; readonly last_message_id: number }
  | { readonly "@type": "zelkChatLeft"; readonly chat_id: number }
  /** The user deleted it with all that was said there. */
  | { readonly "@type": "zelkSecretChatDeleted"; readonly chat_id: number };
