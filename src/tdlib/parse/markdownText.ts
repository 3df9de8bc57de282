import type { MessageTextEntity } from "../records/MessageTextEntity.ts";
import type { FormattedText } from "./FormattedText.ts";

/** Tried in this order, so that "**" isn't taken for two "*". */
const markers: readonly (readonly [marker: string, entityType: string])[] = [
  ["```", "textEntityTypePre"],
  ["~~", "textEntityTypeStrikethrough"],
  ["**", "textEntityTypeBold"],
  ["__", "textEntityTypeUnderline"],
  ["`", "textEntityTypeCode"],
  ["*", "textEntityTypeItalic"],
  ["_", "textEntityTypeItalic"],
];

/** Reads simple markdown; absent when the text has none. Markers inside a marked part stay as they are. */
export function markdownText(text: string): FormattedText | undefined {
  if (!/[*_~`]/.test(text)) return undefined;

  const entities: MessageTextEntity[] = [];
  const parts: string[] = [];
  let length = 0;
  let copiedTo = 0;
  const copy = (from: number, to: number): void => {
    parts.push(text.slice(from, to));
    length += to - from;
  };

  const candidate = /[*_~`]/g;
  for (let match = candidate.exec(text); match; match = candidate.exec(text)) {
    const marker = markers.find(([symbol]) => text.startsWith(symbol, match.index));
    if (!marker) continue;
    const start = match.index + marker[0].length;
    const end = text.indexOf(marker[0], start);
    if (end <= start || !/\S/.test(text.slice(start, end))) continue;

    copy(copiedTo, match.index);
    entities.push({ offset: length, length: end - start, type: marker[1] });
    copy(start, end);
    copiedTo = end + marker[0].length;
    candidate.lastIndex = copiedTo;
  }
  if (entities.length === 0) return undefined;
  copy(copiedTo, text.length);
  return { text: parts.join(""), entities };
}

export function containsPublicMention(text: string): boolean {
  return /(?<![\w@])@[A-Za-z0-9_]{4,32}/.test(text);
}
