import type { Walk } from "./Walk.ts";
import { textIn } from "./Words.ts";

/** Where a word is in this moment, for whoever has to find out where it went. */
export function whereIs({ machine }: Walk, word: string): string {
  const places: string[] = [];
  for (const [key, value] of machine.disk) {
    if (!String(value).includes(word)) continue;
    const { entries } = key.includes("outbox") ? JSON.parse(String(value)) : {};
    const states = entries?.map((entry: object) => {
      const { state, after, parts } = entry as { state: string; after?: number; parts: { id?: number }[] };
      return `${state} ${parts.map(({ id }) => id)} after ${after}${JSON.stringify(entry).includes(word) ? "!" : ""}`;
    });
    places.push(states ? `${key}: ${states.join(", ")}` : key);
  }
  for (const chat of machine.allChats) {
    const { title, draft_message } = chat.record;
    const drafts = [draft_message, ...[...chat.topics.values()].map((topic) => topic.draft_message)];
    if (JSON.stringify(drafts).includes(word)) places.push(`a draft in ${title}`);
    for (const message of [...chat.messages.written, ...chat.scheduled.values()])
      if (message.is_outgoing && textIn(message).includes(word))
        places.push(`${title} ${message.id} ${message.sending_state?.["@type"].slice(19) ?? "sent"}`);
  }
  return places.join("; ") || "nowhere";
}
