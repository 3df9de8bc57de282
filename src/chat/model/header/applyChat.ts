import { TDParse } from "../../../records/TDParse.ts";
import { TdJson } from "../../../tdlib/TdJson.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import type { ConversationState } from "../state/ConversationState.ts";
import { paidMessageStars } from "./starCount.ts";

/** Takes over everything that a TDLib `chat` itself says. */
export function applyChat(state: ConversationState, chat: TdObject): void {
  const type = TdJson.obj(chat, "type") ?? {};
  const kind = TDParse.chatKind(chat);
  state.title = TdJson.str(chat, "title") ?? state.title;
  state.photo = TDParse.smallPhoto(TdJson.obj(chat, "photo"));
  state.isGroup = kind === "group" || kind === "channel";
  state.isChannel = kind === "channel";
  state.isSecret = kind === "secret";
  state.isForum = TdJson.boolean(chat, "view_as_topics") ?? false;
  state.peerUserId = TdJson.integer(type, "user_id");
  state.supergroupId = TdJson.integer(type, "supergroup_id");
  state.secretChatId = TdJson.integer(type, "secret_chat_id");

  state.lastReadOutboxMessageId = TdJson.integer(chat, "last_read_outbox_message_id") ?? 0;
  state.lastReadInboxMessageId = TdJson.integer(chat, "last_read_inbox_message_id") ?? 0;
  state.unreadCount = TdJson.integer(chat, "unread_count") ?? 0;
  state.isMarkedAsUnread = TdJson.boolean(chat, "is_marked_as_unread") ?? false;
  state.messageAutoDeleteSeconds = TdJson.integer(chat, "message_auto_delete_time") ?? 0;
  state.paidMessageStarCount = paidMessageStars(chat);
  state.isMuted = TDParse.isMuted(chat);

  state.canSendBasicMessages = mayWrite(TdJson.obj(chat, "permissions")) ?? true;
  state.canSendMessages = true;
  state.isMember = true;
  state.canJoin = false;
  state.joinByRequest = false;
  state.canDeleteMessages = false;
  state.composerNotice = "";
}

export function mayWrite(permissions: TdObject | undefined): boolean | undefined {
  return permissions && TdJson.boolean(permissions, "can_send_basic_messages");
}
