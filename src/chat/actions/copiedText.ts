import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { FormattedText } from "../../records/parse/text/FormattedText.ts";
import { TDParse } from "../../records/TDParse.ts";
import { withReadersTimes } from "../../records/withReadersTimes.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import { wholePost } from "../model/actions/wholePost.ts";
import { type ComposedText, emptyText } from "../model/records/TextEntityInput.ts";
import { composedText, joined } from "../model/sending/composedText.ts";

const plain = (text: string): FormattedText => ({ text, entities: [] });

/** The words of all these messages, one below the other; long posts to their end. */
export async function wordsOf(
  td: Pick<TdAccount, "query">,
  messages: readonly ChatMessage[],
): Promise<ComposedText> {
  const whole = await Promise.all(messages.map((message) => wholePost(td, message)));
  return whole
    .map(copiedText)
    .filter(({ text }) => text !== "")
    .reduce(joined, emptyText);
}

/** All that somebody wrote in a message, as it goes to the clipboard; empty where only the program has words for it. */
export function copiedText(message: ChatMessage): ComposedText {
  return partsOf(message)
    .filter(({ text }) => text !== "")
    .map((part) => composedText(withReadersTimes(part)))
    .reduce(joined, emptyText);
}

function partsOf(message: ChatMessage): readonly FormattedText[] {
  const { poll, checklist, contact, location } = message;
  if (poll) return [poll.question, poll.description ?? plain(""), ...poll.options.map(({ text }) => text)];
  if (checklist) {
    const { title, tasks, furtherTasks = [] } = checklist;
    return [title, ...[...tasks, ...furtherTasks].map(({ text }) => text)].map(plain);
  }
  if (contact) return [contact.name, contact.phone && TDParse.formatPhone(contact.phone)].map(plain);
  if (location) return [location.title ?? "", location.address ?? ""].map(plain);
  if (message.isPlaceholder) return [];
  return [{ text: message.sourceText, entities: message.sourceEntities }];
}
