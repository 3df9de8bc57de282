import { ChatMessage } from "../../../records/ChatMessage.ts";
import { TDParse } from "../../../records/TDParse.ts";
import type { ComposedText } from "../records/TextEntityInput.ts";
import { formatted } from "../sending/contents.ts";
import { expectedContent } from "../sending/expectedContent.ts";

/** What another text or caption changes in a message, until Telegram has it. */
export function editedParts(old: ChatMessage, text: ComposedText): Partial<ChatMessage> {
  const content =
    text.text === ""
      ? expectedContent(old.contentType ?? "")
      : expectedContent("messageText", { text: formatted(text) });
  const shown = TDParse.contentText(content);
  const customEmoji = TDParse.customEmojiEntitiesFrom(shown.sourceEntities);
  return {
    ...shown,
    customEmoji,
    isEdited: true,
    isEditUnderWay: true,
    ...(!ChatMessage.saysTheSame(shown, old) && TDParse.untranslated),
  };
}
