import type * as td from "../../../protocol/generated/td.ts";
import type { Complete } from "../../base/Complete.ts";
import { emptyList } from "../../base/emptyList.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { TdJson } from "../../tdlib/TdJson.ts";
import { ChatMessage, type ContentFields } from "../ChatMessage.ts";
import { coveredText } from "../coveredText.ts";
import { forumTopicId } from "../forumTopicId.ts";
import type { MessageQuote } from "../MessageQuote.ts";
import { reactionsOf } from "./interaction.ts";
import { isReplyKeyboardRemove, messageButtonRows, replyKeyboardMarkup } from "./keyboards.ts";
import {
  checklistAttachment,
  contactAttachment,
  locationAttachment,
  voiceAttachment,
} from "./media/contentParts.ts";
import { linkPreview } from "./media/linkPreview.ts";
import { mediaAttachment } from "./media/mediaAttachment.ts";
import { pollAttachment } from "./media/pollAttachment.ts";
import { cleanString, readName, readText, readType } from "./readText.ts";
import { contentText } from "./text/contentText.ts";
import { messageText } from "./text/messageText.ts";
import { isServiceContent } from "./text/serviceText.ts";
import { customEmojiEntitiesFrom, textEntities } from "./text/textEntities.ts";

export const untranslated = {
  translationText: undefined,
  translationEntities: emptyList,
  translationLanguageCode: undefined,
  isTranslating: false,
};

/** In seconds. */
const longestOpen = 60;

/** The record of a TDLib `message`; absent only when the object has no id. */
export function message(object: td.message): Complete<ChatMessage> | undefined {
  const id = TdJson.integer(object, "id");
  if (id === undefined) return undefined;

  const senderId = senderOf(TdJson.obj(object, "sender_id"));
  const interaction = TdJson.obj(object, "interaction_info");
  const replies = TdJson.obj(interaction, "reply_info");
  const replyTo = TdJson.obj(object, "reply_to");
  const sendingState = TdJson.obj(object, "sending_state");
  return {
    id,
    chatId: TdJson.integer(object, "chat_id"),
    topicId: forumTopicId(TdJson.obj(object, "topic_id")),
    isOutgoing: TdJson.boolean(object, "is_outgoing") ?? false,
    date: TdJson.integer(object, "date") ?? 0,
    isPinned: TdJson.boolean(object, "is_pinned") || undefined,
    isProtected: TdJson.boolean(object, "can_be_saved") === false || undefined,
    ...lifetimeFields(TdJson.obj(object, "self_destruct_type")),
    ...contentFields(TdJson.obj(object, "content"), senderId, TdJson.boolean(object, "is_channel_post")),
    ...markupFields(TdJson.obj(object, "reply_markup")),
    ...forwardFields(TdJson.obj(object, "forward_info")),

    senderId,
    senderName: undefined,
    senderPhoto: undefined,
    senderRole: undefined,
    senderTitle:
      cleanString(readName(object, "sender_tag")) ?? cleanString(readName(object, "author_signature")),
    viaBotId: TdJson.integer(object, "via_bot_user_id") || undefined,
    senderIsPremium: false,
    senderAccentColorId: -1,
    senderEmojiStatusId: 0n,

    mediaAlbumId: TdJson.int64(object, "media_album_id") ?? 0n,
    // TDLib gives 0 for a message that can't be found.
    replyToMessageId:
      (replyTo?.["@type"] === "messageReplyToMessage" && TdJson.integer(replyTo, "message_id")) || undefined,
    replyToChatId: otherChatOf(replyTo, object),
    replyToDate: undefined,
    replyToSenderName: undefined,
    replyToText: undefined,
    replyToQuote: replyQuote(replyTo),
    replyToIsDeleted: undefined,

    ...untranslated,

    isEdited: (TdJson.integer(object, "edit_date") ?? 0) >= 1,
    isEditUnderWay: undefined,
    canBeEdited: false,
    isSending: sendingState?.["@type"] === "messageSendingStatePending",
    isFailed: sendingState?.["@type"] === "messageSendingStateFailed",
    failureReason: readText(TdJson.obj(sendingState, "error"), "message"),
    uploadProgress: undefined,

    hasCommentThread: replies !== undefined,
    commentCount: TdJson.integer(replies, "reply_count") ?? 0,
    lastCommentMessageId: TdJson.integer(replies, "last_message_id"),
    viewCount: TdJson.integer(interaction, "view_count") ?? 0,
    reactions: reactionsOf(interaction),
  };
}

/** The message with another content, as after an edit. */
export function applyContent(old: ChatMessage, content: td.MessageContent): ChatMessage {
  const next = { ...old, ...contentFields(content, old.senderId) };
  // A translation is that of the old words.
  return ChatMessage.saysTheSame(next, old) ? next : { ...next, ...untranslated };
}

/** The message with another inline or reply keyboard, or none. */
export function applyReplyMarkup(old: ChatMessage, markup: td.ReplyMarkup | undefined): ChatMessage {
  return { ...old, ...markupFields(markup) };
}

function lifetimeFields(type: td.MessageSelfDestructType | undefined) {
  const seconds = TdJson.integer(type, "self_destruct_time") ?? 0;
  return {
    isSeenOnce: type?.["@type"] === "messageSelfDestructTypeImmediately" || undefined,
    // After a longer time it goes by itself, whether somebody opened it or not.
    secondsOpen: seconds > 0 && seconds <= longestOpen ? seconds : undefined,
  };
}

function contentFields(
  content: td.MessageContent | undefined,
  senderId: number | undefined,
  isChannel?: boolean,
): Complete<ContentFields> {
  const type = readType(content);
  const call = content?.["@type"] === "messageCall" ? content : undefined;
  const dice = content?.["@type"] === "messageDice" ? content : undefined;
  const post = content?.["@type"] === "messageRichMessage" ? content : undefined;
  const text = contentText(content, isChannel);
  const media = mediaAttachment(content);
  const isVanishing = content && "is_secret" in content && content.is_secret;
  return {
    contentType: type,
    isService: isServiceContent(type),
    formerGroupId: content?.["@type"] === "messageChatUpgradeFrom" ? content.basic_group_id : undefined,
    laterGroupId: content?.["@type"] === "messageChatUpgradeTo" ? content.supergroup_id : undefined,
    ...text,
    isPart: (post && TdJson.boolean(TdJson.obj(post, "message"), "is_full") === false) || undefined,
    customEmoji: customEmojiEntitiesFrom(text.sourceEntities),
    isVanishing: isVanishing || undefined,
    hasSpoiler: isVanishing || (content && "has_spoiler" in content && content.has_spoiler) || undefined,
    linkPreview: linkPreview(TdJson.obj(content, "link_preview")),
    serviceUserIds: serviceUserIds(content, senderId),

    isCall: call !== undefined,
    callIsVideo: TdJson.boolean(call, "is_video") ?? false,
    callDuration: TdJson.integer(call, "duration") ?? 0,
    callDiscardReason: readType(TdJson.obj(call, "discard_reason")),

    image: media.image,
    imageWidth: media.imageWidth,
    imageHeight: media.imageHeight,
    document: media.document,
    music: media.music,
    animatedSticker: media.animatedSticker,
    videoSticker: media.videoSticker,
    video: media.video,
    videoDuration: media.videoDuration,
    stickerFileId: media.stickerFileId,
    stickerSetId: media.stickerSetId,
    isAnimatedEmoji: media.isAnimatedEmoji,

    checklist: checklistAttachment(content),
    poll: pollAttachment(content),
    contact: contactAttachment(content),
    location: locationAttachment(content),
    voice: voiceAttachment(content),
    diceEmoji: readText(dice, "emoji"),
    diceValue: TdJson.integer(dice, "value"),
  };
}

function markupFields(markup: td.ReplyMarkup | undefined) {
  return {
    buttonRows: messageButtonRows(markup),
    replyKeyboard: replyKeyboardMarkup(markup),
    removesReplyKeyboard: isReplyKeyboardRemove(markup),
  };
}

function otherChatOf(replyTo: td.MessageReplyTo | undefined, message: td.message): number | undefined {
  const chatId = TdJson.integer(replyTo, "chat_id");
  return chatId && chatId !== TdJson.integer(message, "chat_id") ? chatId : undefined;
}

/** Absent when the answer leaves it to the message that it answers. */
function replyQuote(replyTo: td.MessageReplyTo | undefined): MessageQuote | undefined {
  if (replyTo?.["@type"] === "messageReplyToStory")
    return {
      text: AppStrings.t("messageReplyStory"),
      senderId: TdJson.integer(replyTo, "story_poster_chat_id"),
    };
  if (replyTo?.["@type"] !== "messageReplyToMessage") return undefined;
  const quote = TdJson.obj(TdJson.obj(replyTo, "quote"), "text");
  const quoted = coveredText(readText(quote, "text") ?? "", textEntities(quote));
  const origin = TdJson.obj(replyTo, "origin");
  const content = TdJson.obj(replyTo, "content");
  if (!quoted && !origin && !content) return undefined;
  const { userId, chatId, name } = originFields(origin);
  return {
    text: quoted || (content ? messageText(content) : ""),
    date: TdJson.integer(replyTo, "origin_send_date") || undefined,
    senderId: userId ?? chatId,
    senderName: name,
  };
}

function senderOf(sender: td.MessageSender | undefined): number | undefined {
  switch (sender?.["@type"]) {
    case "messageSenderUser":
      return TdJson.integer(sender, "user_id");
    case "messageSenderChat":
      return TdJson.integer(sender, "chat_id");
    default:
      return undefined;
  }
}

function forwardFields(info: td.messageForwardInfo | undefined) {
  const { userId, chatId, name, signature } = originFields(TdJson.obj(info, "origin"));
  return {
    forwardFromUserId: userId,
    forwardFromChatId: chatId,
    forwardSignature: signature,
    forwardSenderName: name,
  };
}

/** Who wrote a message first. */
function originFields(origin: td.MessageOrigin | undefined) {
  let userId: number | undefined;
  let chatId: number | undefined;
  let name: string | undefined;
  let signature: string | undefined;
  switch (origin?.["@type"]) {
    case "messageOriginUser":
      userId = TdJson.integer(origin, "sender_user_id");
      break;
    case "messageOriginChat":
      chatId = TdJson.integer(origin, "sender_chat_id");
      signature = readName(origin, "author_signature");
      break;
    case "messageOriginChannel":
      chatId = TdJson.integer(origin, "chat_id");
      signature = readName(origin, "author_signature");
      break;
    case "messageOriginHiddenUser":
      name = readName(origin, "sender_name");
  }
  // An unsigned post has an empty signature.
  return { userId, chatId, name: name || undefined, signature: signature || undefined };
}

/** The users whom a service message is about. */
export function serviceUserIds(
  content: td.MessageContent | undefined,
  senderId: number | undefined,
): readonly number[] {
  switch (content?.["@type"]) {
    case "messageChatAddMembers":
      return TdJson.integerArray(content, "member_user_ids") ?? emptyList;
    case "messageChatJoinByLink":
    case "messageChatJoinByRequest":
      return userList(senderId);
    case "messageChatDeleteMember":
      return userList(TdJson.integer(content, "user_id"));
    default:
      return emptyList;
  }
}

function userList(id: number | undefined): readonly number[] {
  return id !== undefined && id > 0 ? [id] : emptyList;
}
