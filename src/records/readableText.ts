import type { ChatMessage } from "./ChatMessage.ts";

/** A message's text for where nothing can be tapped open: its spoilers stay covered. */
export function readableText({ text, textEntities }: Pick<ChatMessage, "text" | "textEntities">): string {
  return textEntities
    .filter(({ type }) => type === "textEntityTypeSpoiler")
    .toSorted((a, b) => b.offset - a.offset)
    .reduce((rest, { offset, length }) => `${rest.slice(0, offset)}•••${rest.slice(offset + length)}`, text);
}
