import { oneLine } from "../base/oneLine.ts";
import { telegramText } from "../l10n/telegramText.ts";
import type { ChatMessage } from "./ChatMessage.ts";
import { coveredText } from "./coveredText.ts";

type Mentioned = Pick<ChatMessage, "contentType" | "text" | "textEntities">;

/**
 * The words for a message wherever it is only mentioned: on one line, with its spoilers covered; never empty. How long they
 * may be has a name, so that nobody's position in a list passes for it.
 */
export function previewText(message: Mentioned, { longest }: { readonly longest?: number } = {}): string {
  if (message.contentType === "messageVoiceNote") return telegramText("composerVoicePreview");
  return (
    oneLine(coveredText(message.text, message.textEntities), longest) ||
    telegramText("chatSearchMessageResultLabel")
  );
}
