import type { Message } from "../../../../protocol/generated/td.ts";
import { ChatMessage } from "../../../records/ChatMessage.ts";
import { TDParse } from "../../../records/TDParse.ts";
import { isSameText } from "./isSameText.ts";
import { wordsOf } from "./mediaParts.ts";
import type { OutboxEntry } from "./OutboxEntry.ts";

/** Whether a message got another text elsewhere after the user had changed it here. */
export function wasChangedSince(message: Message, { date, edited, parts }: OutboxEntry): boolean {
  const shown = TDParse.message(message);
  if (!shown || message.edit_date < date) return false;
  const present = ChatMessage.editableComposerText(shown);
  const own = [...(edited?.known ?? []), ...parts.map(({ content }) => wordsOf(content).text)];
  return !own.some((text) => isSameText(text, present));
}
