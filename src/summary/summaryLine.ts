import { telegramText } from "../l10n/telegramText.ts";
import type { ChatMessage } from "../records/ChatMessage.ts";
import { previewText } from "../records/previewText.ts";

/** What a message says to the whole chat. Previews only name its kind where there is more to it than a text. */
export function summaryLine(message: ChatMessage): string {
  const { poll, checklist, contentType, isPlaceholder } = message;
  if (poll) {
    const options = poll.options.map(({ text }) => text.text).join(" / ");
    return `${telegramText("tdMessagePoll")} ${poll.question.text} ${options}`;
  }
  if (checklist) return [checklist.title, ...checklist.tasks.map(({ text }) => text)].join(" / ");
  // Its caption stands below the sound.
  if (contentType === "messageVoiceNote" && !isPlaceholder)
    return previewText({ ...message, contentType: undefined });
  return previewText(message);
}
