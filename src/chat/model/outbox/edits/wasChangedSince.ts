import type { Message } from "../../../../../protocol/generated/td.ts";
import { ChatMessage } from "../../../../records/ChatMessage.ts";
import { TDParse } from "../../../../records/TDParse.ts";
import { wordsOf } from "../../sending/mediaParts.ts";
import { isSameText } from "../isSameText.ts";
import type { TextEdit } from "./TextEdit.ts";

/** Whether a message got another text elsewhere after the user had changed it here. */
export function wasChangedSince(message: Message, { date, known, content }: TextEdit): boolean {
  const present = textSince(message, date);
  const ours = [...known, wordsOf(content).text];
  return present !== undefined && !ours.some((text) => isSameText(text, present));
}

/** Whether a message has its new text, though TDLib gave up on that. */
export function hasTaken(message: Message, { date, content }: TextEdit): boolean {
  const present = textSince(message, date);
  return present !== undefined && isSameText(wordsOf(content).text, present);
}

/** Undefined when nobody has changed it since. */
function textSince(message: Message, date: number): string | undefined {
  const shown = TDParse.message(message);
  return shown && message.edit_date >= date ? ChatMessage.editableComposerText(shown) : undefined;
}
