import { telegramText } from "../../../l10n/telegramText.ts";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import { readableText } from "../../../records/readableText.ts";

/** One line for a message that another one answers: in its bubble and above the input field. */
export function replyPreviewText(message: ChatMessage): string {
  if (message.document) return telegramText("composerFilePreview", { value1: message.document.fileName });
  if (message.voice) return telegramText("composerVoicePreview");
  if (message.location) return telegramText("composerLocationPreview");
  if (ChatMessage.isDice(message)) return message.diceEmoji ?? "";
  if (!message.isAnimatedEmoji) {
    if (message.animatedSticker) return telegramText("composerAnimatedEmojiPreview");
    if (message.image) return readableText(message) || telegramText("composerImagePreview");
  }
  return readableText(message);
}
