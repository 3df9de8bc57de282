import { emptyList } from "../../base/emptyList.ts";
import { TdJson } from "../../tdlib/TdJson.ts";
import type { TdObject } from "../../tdlib/TdObject.ts";
import type { ChatMessage } from "../ChatMessage.ts";
import { commentCount, reactionsOf } from "./interaction.ts";
import { isReplyKeyboardRemove, messageButtonRows, replyKeyboardMarkup } from "./keyboards.ts";
import { checklistAttachment, locationAttachment, voiceAttachment } from "./media/contentParts.ts";
import { linkPreview } from "./media/linkPreview.ts";
import { mediaAttachment } from "./media/mediaAttachment.ts";
import { cleanString, readText, readType } from "./readText.ts";
import { contentText } from "./text/contentText.ts";
import { isServiceContent } from "./text/serviceText.ts";
import { customEmojiEntitiesFrom } from "./text/textEntities.ts";

/** The record of a TDLib `message`; absent only when the object has no id. */
export function message(object: TdObject): ChatMessage | undefined {
  const id = TdJson.integer(object, "id");
  if (id === undefined) return undefined;

  const senderId = senderOf(TdJson.obj(object, "sender_id"));
  const interaction = TdJson.obj(object, "interaction_info");
  const replies = interaction && TdJson.obj(interaction, "reply_info");
  const replyTo = TdJson.obj(object, "reply_to");
  const sendingState = TdJson.obj(object, "sending_state");
  return {
    id,
    chatId: TdJson.integer(object, "chat_id"),
    isOutgoing: TdJson.boolean(object, "is_outgoing") ?? false,
    date: TdJson.integer(object, "date") ?? 0,
    ...contentFields(TdJson.obj(object, "content"), senderId),
    ...markupFields(TdJson.obj(object, "reply_markup")),
    ...forwardFields(TdJson.obj(object, "forward_info")),

    senderId,
    senderName: undefined,
    senderPhoto: undefined,
    senderRole: undefined,
    senderTitle:
      cleanString(readText(object, "sender_tag")) ?? cleanString(readText(object, "author_signature")),
    senderIsPremium: false,
    senderAccentColorId: -1,
    senderEmojiStatusId: 0n,

    mediaAlbumId: TdJson.int64(object, "media_album_id") ?? 0n,
    // TDLib gives 0 for a message that can't be found.
    replyToMessageId:
      (replyTo && readType(replyTo) === "messageReplyToMessage" && TdJson.integer(replyTo, "message_id")) ||
      undefined,
    replyToChatId: otherChatOf(replyTo, object),
    replyToDate: undefined,
    replyToSenderName: undefined,
    replyToText: undefined,

    translationText: undefined,
    translationEntities: emptyList,
    translationLanguageCode: undefined,
    isTranslating: false,

    isEdited: (TdJson.integer(object, "edit_date") ?? 0) >= 1,
    canBeEdited: TdJson.boolean(object, "can_be_edited") ?? false,
    isSending: readType(sendingState) === "messageSendingStatePending",
    isFailed: readType(sendingState) === "messageSendingStateFailed",
    failureReason: readText(sendingState && TdJson.obj(sendingState, "error"), "message"),
    uploadProgress: undefined,

    hasCommentThread: replies !== undefined,
    commentCount: commentCount(replies) ?? 0,
    lastCommentMessageId: replies && TdJson.integer(replies, "last_message_id"),
    viewCount: (interaction && TdJson.integer(interaction, "view_count")) ?? 0,
    reactions: reactionsOf(interaction),
  };
}

/** The message with another content, as after an edit. */
export function applyContent(old: ChatMessage, content: TdObject): ChatMessage {
  return { ...old, ...contentFields(content, old.senderId) };
}

/** The message with another inline or reply keyboard, or none. */
export function applyReplyMarkup(old: ChatMessage, markup: TdObject | undefined): ChatMessage {
  return { ...old, ...markupFields(markup) };
}

/** Lists every field that depends on the content, so that a new content replaces all of the old one. */
function contentFields(content: TdObject | undefined, senderId: number | undefined) {
  const type = readType(content);
  const isCall = content !== undefined && type === "messageCall";
  const isDice = content !== undefined && type === "messageDice";
  const text = contentText(content);
  const media = mediaAttachment(content);
  return {
    contentType: type,
    isService: isServiceContent(type),
    ...text,
    customEmoji: customEmojiEntitiesFrom(text.sourceEntities),
    linkPreview: linkPreview(content && TdJson.obj(content, "link_preview")),
    serviceUserIds: serviceUserIds(content, senderId),

    isCall,
    callIsVideo: (isCall && TdJson.boolean(content, "is_video")) || false,
    callDuration: (isCall && TdJson.integer(content, "duration")) || 0,
    callDiscardReason: isCall ? readType(TdJson.obj(content, "discard_reason")) : undefined,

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
    location: locationAttachment(content),
    voice: voiceAttachment(content),
    diceEmoji: isDice ? readText(content, "emoji") : undefined,
    diceValue: isDice ? TdJson.integer(content, "value") : undefined,
  };
}

function markupFields(markup: TdObject | undefined) {
  return {
    buttonRows: messageButtonRows(markup),
    replyKeyboard: replyKeyboardMarkup(markup),
    removesReplyKeyboard: isReplyKeyboardRemove(markup),
  };
}

function otherChatOf(replyTo: TdObject | undefined, message: TdObject): number | undefined {
  const chatId = replyTo && TdJson.integer(replyTo, "chat_id");
  return chatId && chatId !== TdJson.integer(message, "chat_id") ? chatId : undefined;
}

function senderOf(sender: TdObject | undefined): number | undefined {
  switch (readType(sender)) {
    case "messageSenderUser":
      return TdJson.integer(sender!, "user_id");
    case "messageSenderChat":
      return TdJson.integer(sender!, "chat_id");
    default:
      return undefined;
  }
}

function forwardFields(info: TdObject | undefined) {
  const origin = (info && TdJson.obj(info, "origin")) ?? {};
  let forwardFromUserId: number | undefined;
  let forwardFromChatId: number | undefined;
  let name: string | undefined;
  switch (readType(origin)) {
    case "messageOriginUser":
      forwardFromUserId = TdJson.integer(origin, "sender_user_id");
      break;
    case "messageOriginChat":
      forwardFromChatId = TdJson.integer(origin, "sender_chat_id");
      name = readText(origin, "author_signature");
      break;
    case "messageOriginChannel":
      forwardFromChatId = TdJson.integer(origin, "chat_id");
      name = readText(origin, "author_signature");
      break;
    case "messageOriginHiddenUser":
      name = readText(origin, "sender_name");
  }
  // An unsigned post has an empty signature.
  return { forwardFromUserId, forwardFromChatId, forwardSenderName: name || undefined };
}

/** The users whom a service message is about. */
export function serviceUserIds(
  content: TdObject | undefined,
  senderId: number | undefined,
): readonly number[] {
  if (!content) return emptyList;
  switch (readType(content)) {
    case "messageChatAddMembers":
      return (
        TdJson.integerArray(content, "member_user_ids") ??
        TdJson.integerArray(content, "user_ids") ??
        emptyList
      );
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
