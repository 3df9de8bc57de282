import { oneLine } from "../../base/oneLine.ts";
import type { AppIconName } from "../../components/icons/AppIcon.tsx";
import { dotted } from "../../l10n/dotted.ts";
import { durationText } from "../../l10n/durationText.ts";
import { shortSizeText } from "../../l10n/shortSizeText.ts";
import { telegramText } from "../../l10n/telegramText.ts";
import { captionOf } from "../../media/shared/captionOf.ts";
import { nameWithMark } from "../../people/nameWithMark.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import { shortFileName } from "../../records/parse/text/shortFileName.ts";
import { previewText } from "../../records/previewText.ts";
import type { TdFileRef } from "../../records/TdFileRef.ts";
import { chatDisplayTitle } from "../model/chatDisplayTitle.ts";

interface MessageLook {
  readonly title: string;
  readonly subtitle: string;
  readonly picture?: TdFileRef;
  readonly icon: AppIconName;
  readonly tint: string;
}

/** How a message that was found shows among others, with the chat that it is from. */
export function messageLook(message: ChatMessage, source: ChatSummary | undefined): MessageLook {
  const sourceTitle = source ? chatDisplayTitle(source) : "";
  return {
    title: titleOf(message),
    subtitle: subtitleOf(message, nameWithMark(message.chatId ?? 0, sourceTitle)),
    picture: smallest(message) ?? message.music?.cover ?? source?.photo,
    ...lookOf(message),
  };
}

/** Enough for a result's little picture: dozens of them may be fetched for each letter typed. */
function smallest({ image, hasSpoiler }: ChatMessage): TdFileRef | undefined {
  // Here nothing can be tapped open.
  if (hasSpoiler) return undefined;
  return image?.thumbnail ? { ...image.thumbnail, miniThumb: image.miniThumb } : image;
}

const titleWidth = 28;

function titleOf(message: ChatMessage): string {
  if (message.document) return shortFileName(message.document.fileName, titleWidth);
  if (message.music) return message.music.title;
  if (message.voice) return telegramText("sharedMediaVoiceMessages");
  return previewText(message);
}

function subtitleOf(message: ChatMessage, sourceTitle: string): string {
  const { document, music, voice } = message;
  const isFile = document || music || voice;
  const text = isFile ? "" : oneLine(captionOf(message));
  const size = document && document.size > 0 ? shortSizeText(document.size) : "";
  const duration = voice && voice.duration > 0 ? durationText(voice.duration) : "";
  return dotted(size, music?.performer, duration, sourceTitle, text);
}

function lookOf(message: ChatMessage): Pick<MessageLook, "icon" | "tint"> {
  if (message.document) return { icon: "file", tint: "#4aa3f0" };
  if (message.music) return { icon: "musicNoteSolid", tint: "#ff8a2a" };
  if (message.voice) return { icon: "microphoneSolid", tint: "#28a878" };
  if (message.linkPreview) return { icon: "link", tint: "#8e7bff" };
  if (message.video) return { icon: "videoSolid", tint: "#7b61ff" };
  if (message.image) return { icon: "photoSolid", tint: "#15a7f7" };
  return { icon: "chatSolid", tint: "var(--brand)" };
}
