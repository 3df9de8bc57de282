import type { MessageTextEntity } from "../../MessageTextEntity.ts";
import type { FormattedText } from "./FormattedText.ts";

type Marker = readonly [symbol: string, entityType: string];

/** By first character; the longer marker comes first, so that "**" isn't taken for two "*". */
const markers: Readonly<Record<string, readonly Marker[]>> = {
  "`": [
    ["```", "textEntityTypePre"],
    ["`", "textEntityTypeCode"],
  ],
  "~": [["~~", "textEntityTypeStrikethrough"]],
  "*": [
    ["**", "textEntityTypeBold"],
    ["*", "textEntityTypeItalic"],
  ],
  _: [
    ["__", "textEntityTypeUnderline"],
    ["_", "textEntityTypeItalic"],
  ],
};

/** Reads simple markdown; absent when the text has none. Markers inside a marked part stay as they are. */
export function markdownText(text: string): FormattedText | undefined {
  const entities: MessageTextEntity[] = [];
  /** These have no partner further on either. */
  const unclosed = new Set<string>();
  let shown = "";
  let copiedTo = 0;
  const candidate = /[*_~`]/g;
  for (let match = candidate.exec(text); match; match = candidate.exec(text)) {
    const marker = markers[match[0]]!.find(([symbol]) => text.startsWith(symbol, match.index));
    if (!marker || unclosed.has(marker[0])) continue;
    const [symbol, type] = marker;
    const start = match.index + symbol.length;
    // "snake_case", "2*3*4" and "C:\\*" mean what they say.
    const isSingle = symbol.length === 1;
    if (isSingle && indexOfMark(opening, text, match.index) < 0) continue;
    const end = isSingle ? indexOfMark(closing[symbol]!, text, start) : text.indexOf(symbol, start);
    if (end === start) {
      // Nothing between: so it stays along a row of equal characters, until less than two markers are left.
      candidate.lastIndex = Math.max(match.index + 1, endOfRow(text, end) - 2 * symbol.length + 1);
      continue;
    }
    if (end < 0) {
      unclosed.add(symbol);
      continue;
    }
    if (isBlank(text, start, end)) continue;

    shown += text.slice(copiedTo, match.index);
    entities.push({ offset: shown.length, length: end - start, type });
    shown += text.slice(start, end);
    copiedTo = end + symbol.length;
    candidate.lastIndex = copiedTo;
  }
  return entities.length > 0 ? { text: shown + text.slice(copiedTo), entities } : undefined;
}

const opening = /(?<![\p{L}\p{N}\\])[*_`](?=\S)/uy;

/** Behind a word. */
const closing: Readonly<Record<string, RegExp>> = {
  "*": /(?<=[^\s\\])\*(?![\p{L}\p{N}])/gu,
  _: /(?<=[^\s\\])_(?![\p{L}\p{N}])/gu,
  "`": /(?<=[^\s\\])`(?![\p{L}\p{N}])/gu,
};

function indexOfMark(mark: RegExp, text: string, from: number): number {
  mark.lastIndex = from;
  return mark.exec(text)?.index ?? -1;
}

function endOfRow(text: string, start: number): number {
  let end = start;
  while (text[end] === text[start]) end++;
  return end;
}

function isBlank(text: string, start: number, end: number): boolean {
  const visible = /\S/g;
  visible.lastIndex = start;
  return (visible.exec(text)?.index ?? end) >= end;
}

export function containsPublicMention(text: string): boolean {
  return /(?<![\w@])@[A-Za-z0-9_]{4,32}/.test(text);
}
