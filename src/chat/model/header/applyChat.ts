import type { Chat } from "../../../../protocol/generated/td.ts";
import { TDParse } from "../../../records/TDParse.ts";
import type { ConversationState } from "../state/ConversationState.ts";

/** Takes over everything that a TDLib `chat` itself says. */
export function applyChat(state: ConversationState, chat: Chat): void {
  const { type } = chat;
  const kind = TDParse.chatKind(chat);
  state.title = TDParse.plainName(chat.title);
  state.photo = TDParse.smallPhoto(chat.photo);
  state.isGroup = kind === "group" || kind === "channel";
  state.isChannel = kind === "channel";
  state.isSecret = kind === "secret";
  state.isProtected = chat.has_protected_content;
  state.canBeReported = chat.can_be_reported;
  state.isForum = state.isGroup && chat.view_as_topics;
  state.peerUserId = "user_id" in type ? type.user_id : undefined;
  state.supergroupId = "supergroup_id" in type ? type.supergroup_id : undefined;
  state.secretChatId = "secret_chat_id" in type ? type.secret_chat_id : undefined;

  state.lastReadOutboxMessageId = chat.last_read_outbox_message_id;
  state.isMarkedAsUnread = chat.is_marked_as_unread;
  state.messageAutoDeleteSeconds = chat.message_auto_delete_time;
  state.paidMessageStarCount = 0;
}
