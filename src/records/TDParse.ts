import type * as td from "../../protocol/generated/td.ts";
import { TdJson } from "../tdlib/TdJson.ts";
import type { ChatMessage } from "./ChatMessage.ts";
import { chat, chatKind } from "./parse/chat.ts";
import { formatPhone } from "./parse/formatPhone.ts";
import { applyInteractionInfo, reactionsFrom } from "./parse/interaction.ts";
import { isReplyKeyboardRemove, messageButtonRows, replyKeyboardMarkup } from "./parse/keyboards.ts";
import { checklistAttachment, locationAttachment, voiceAttachment } from "./parse/media/contentParts.ts";
import { decodeMiniThumb, fileRef, smallPhoto } from "./parse/media/fileRef.ts";
import { linkPreview, linkPreviewMedia } from "./parse/media/linkPreview.ts";
import {
  animationAttachment,
  mediaAttachment,
  music,
  videoAttachment,
} from "./parse/media/mediaAttachment.ts";
import { bestPhotoSize, photoAttachment, photoThumbnailSize } from "./parse/media/photoAttachment.ts";
import { applyContent, applyReplyMarkup, message, serviceUserIds, untranslated } from "./parse/message.ts";
import { plainName } from "./parse/readText.ts";
import { richTextText } from "./parse/rich/richText.ts";
import { formattedTextForContent, messageTextEntities } from "./parse/text/contentEntities.ts";
import { contentText, shownText } from "./parse/text/contentText.ts";
import { formatDuration } from "./parse/text/formatDuration.ts";
import { draftText, messageText } from "./parse/text/messageText.ts";
import { isServiceContent, serviceText } from "./parse/text/serviceText.ts";
import { customEmojiEntitiesFrom, textEntities } from "./parse/text/textEntities.ts";
import { isUserOnline, primaryUsername, userName, userStatus } from "./parse/user.ts";

type MessagePage = { readonly messages: readonly (td.message | null)[] };

/**
 * Turns TDLib's objects into the program's records. Nothing here asks TDLib, keeps state or fails: what is
 * missing or of the wrong kind takes a neutral value.
 */
export const TDParse = {
  message,
  applyContent,
  untranslated,
  applyInteractionInfo,
  applyReplyMarkup,
  reactionsFrom,
  messageButtonRows,
  replyKeyboardMarkup,
  isReplyKeyboardRemove,
  linkPreview,
  plainName,
  textEntities,
  customEmojiEntitiesFrom,
  serviceUserIds,

  /** The messages of a reply that holds a page of them, in TDLib's order. */
  messages(reply: MessagePage): ChatMessage[] {
    return (TdJson.objects(reply, "messages") ?? []).map(message).filter((parsed) => parsed !== undefined);
  },

  mediaAttachment,
  linkPreviewMedia,
  photoAttachment,
  videoAttachment,
  animationAttachment,
  music,
  voiceAttachment,
  locationAttachment,
  checklistAttachment,
  fileRef,
  decodeMiniThumb,
  bestPhotoSize,
  photoThumbnailSize,

  isServiceContent,
  messageText,
  serviceText,
  formatDuration,
  draftText,

  richTextText,
  messageTextEntities,
  formattedTextForContent,
  shownText,
  contentText,

  chat,
  chatKind,
  smallPhoto,
  userName,
  primaryUsername,
  userStatus,
  isUserOnline,
  formatPhone,
};
