import type { Message } from "../../../../../protocol/generated/td.ts";
import { ChatMessage } from "../../../../records/ChatMessage.ts";
import { TDParse } from "../../../../records/TDParse.ts";
import { wordsOf } from "../../sending/mediaParts.ts";
import { isSameText } from "../isSameText.ts";
import type { TextEdit } from "./TextEdit.ts";

/** Whether a message got another text elsewhere after the user had changed it here. */
export function wasChangedSince(message: Message, { date, known, content }: TextEdit): boolean {
  const shown = TDParse.message(message);
  if (!shown || message.edit_date < date) return false;
  const present = ChatMessage.editableComposerText(shown);
  return ![...known, wordsOf(content).text].some((text) => isSameText(text, present));
}
