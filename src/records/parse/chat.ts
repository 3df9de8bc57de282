/*
 * Flattens a TDLib chat into the row that the chat list shows. The id is the one field it can't do
 * without; others that are missing become neutral values such as 0, false or an empty string.
 * Facts that aren't read from the chat object, such as the mute state or whether the peer is a
 * bot, are set to constants. The place in the lists is worked out apart and spread into the row.
 */
import type * as td from "../../../protocol/generated/td.ts";
import { TdJson } from "../../tdlib/TdJson.ts";
import type { ChatKind } from "../ChatKind.ts";
import type { ChatSummary } from "../ChatSummary.ts";
import { smallPhoto } from "./media/fileRef.ts";
import { message } from "./message.ts";
import { readName } from "./readText.ts";
import { draftText, messageText } from "./text/messageText.ts";

/** The chat-list row of a TDLib `chat`; absent only when the object has no id. */
export function chat(object: td.chat): ChatSummary | undefined {
  const chatId = TdJson.integer(object, "id");
  if (chatId === undefined) return undefined;

  // The row's text, id and date are read from this raw object, not from the result of message().
  const lastMessage = TdJson.obj(object, "last_message");
  const lastContent = TdJson.obj(lastMessage, "content");
  // Private and secret chats carry a user id in their type, groups and channels don't. The topics
  // flag below relies on that.
  const userId = TdJson.integer(TdJson.obj(object, "type"), "user_id");
  return {
    chatId,
    title: readName(object, "title") || "—",
    lastMessageText: lastContent
      ? messageText(lastContent, TdJson.boolean(lastMessage, "is_channel_post"))
      : "",
    lastMessageId: TdJson.integer(lastMessage, "id") ?? 0,
    lastMessageDate: TdJson.integer(lastMessage, "date") ?? 0,
    lastMessage: lastMessage && message(lastMessage),
    lastSenderName: undefined,
    unreadCount: TdJson.integer(object, "unread_count") ?? 0,
    lastReadInboxMessageId: TdJson.integer(object, "last_read_inbox_message_id") ?? 0,
    isMarkedAsUnread: TdJson.boolean(object, "is_marked_as_unread") ?? false,
    isMuted: false,
    kind: chatKind(object),
    photo: smallPhoto(TdJson.obj(object, "photo")),
    draftText: draftText(TdJson.obj(object, "draft_message")),
    canPublish: false,
    // TDLib also says it of the user's own chat, which has no topics.
    viewAsTopics: userId === undefined && (TdJson.boolean(object, "view_as_topics") ?? false),
    ...listPositions(TdJson.objects(object, "positions") ?? []),
    userId,
    peerIsPremium: false,
    peerIsBot: false,
    peerHasMainWebApp: false,
    peerAccentColorId: -1,
    peerEmojiStatusId: 0n,
    isSavedMessages: false,
  };
}

/** Where the chat stands in the main list and in the archive, and whether it is pinned there. */
function listPositions(positions: readonly td.chatPosition[]) {
  // If a list is named twice, the last position wins. Folders are never asked for, so a pin in a
  // folder has no effect on the row.
  const inList = (list: td.ChatList["@type"]) =>
    positions.findLast((position) => TdJson.obj(position, "list")?.["@type"] === list);
  const main = inList("chatListMain");
  const archive = inList("chatListArchive");
  const isProxySponsored = TdJson.obj(main, "source")?.["@type"] === "chatSourceMtprotoProxy";
  // Orders are bigint because they can exceed what a number holds exactly; 0n stands for a chat
  // without a position in that list. A sponsored chat counts as pinned even with is_pinned false.
  return {
    mainOrder: TdJson.int64(main, "order") ?? 0n,
    archiveOrder: TdJson.int64(archive, "order") ?? 0n,
    isProxySponsored,
    isPinned: isProxySponsored || [main, archive].some((position) => TdJson.boolean(position, "is_pinned")),
  };
}

export function chatKind(chat: td.chat): ChatKind {
  const type = TdJson.obj(chat, "type");
  switch (type?.["@type"]) {
    case "chatTypePrivate":
      return "privateChat";
    case "chatTypeSecret":
      return "secret";
    case "chatTypeBasicGroup":
      return "group";
    case "chatTypeSupergroup":
      // Channels are supergroups with a flag; without the flag the chat is a group.
      return TdJson.boolean(type, "is_channel") ? "channel" : "group";
    default:
      return "unknown";
  }
}
