/*
 * Turns TDLib updates about a single message into functions from the old message to the new one,
 * and passes each to a callback along with the chat and message ids. The callback decides where
 * messages are kept and when the function runs, so nothing here holds state.
 */
import { emptyList } from "../base/emptyList.ts";
import type { TdHandlers } from "../tdlib/TdHandlers.ts";
import type { TdUpdate } from "../tdlib/TdUpdate.ts";
import type { ChatMessage } from "./ChatMessage.ts";
import { TDParse } from "./TDParse.ts";

type ChangeMessage = (
  chatId: number,
  messageId: number,
  change: (message: ChatMessage) => ChatMessage,
) => void;

/** Handlers of all updates that change a message, for whoever keeps some. */
export const messageChanges = (changeMessage: ChangeMessage) =>
  ({
    updateMessageContent: ({ chat_id, message_id, new_content }) =>
      changeMessage(chat_id, message_id, (message) => TDParse.applyContent(message, new_content)),
    // The flag comes after the spread, so it replaces the value copied from the old message. An
    // edit date of 0 counts as not edited.
    updateMessageEdited: ({ chat_id, message_id, edit_date, reply_markup }) =>
      changeMessage(chat_id, message_id, (message) => ({
        ...TDParse.applyReplyMarkup(message, reply_markup),
        isEdited: edit_date > 0,
      })),
    // False is stored as undefined, so an unpinned message looks like one that was never pinned.
    updateMessageIsPinned: ({ chat_id, message_id, is_pinned }) =>
      changeMessage(chat_id, message_id, (message) => ({ ...message, isPinned: is_pinned || undefined })),
    updateMessageInteractionInfo: ({ chat_id, message_id, interaction_info }) =>
      // Without any: the last reaction was taken back.
      changeMessage(chat_id, message_id, (message) =>
        interaction_info
          ? TDParse.applyInteractionInfo(message, interaction_info)
          : { ...message, reactions: emptyList },
      ),
  }) satisfies TdHandlers<TdUpdate>;
