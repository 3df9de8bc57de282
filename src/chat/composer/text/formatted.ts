import type { ComposedText, TextEntityInput } from "../../model/records/TextEntityInput.ts";
import { type ComposerEntity, endOf, entity } from "./ComposerEntity.ts";
import type { CustomEmojiCodes } from "./CustomEmojiCodes.ts";

export interface MarkedText {
  readonly text: string;
  readonly entities: readonly ComposerEntity[];
}

/** Formatting that lies in the text, from the first on; of two that begin together the longer one first. */
export function validEntities({ text, entities }: MarkedText): ComposerEntity[] {
  return entities
    .filter((one) => one.offset >= 0 && one.length > 0 && endOf(one) <= text.length)
    .sort((a, b) => a.offset - b.offset || b.length - a.length);
}

/** A text as it is sent: custom emoji become their ordinary ones, with an entity each. */
export function toComposed(marked: MarkedText, codes: CustomEmojiCodes): ComposedText {
  const { text } = marked;
  const entities: TextEntityInput[] = [];
  /** Where each custom emoji ends in the given text, and by how much the result is longer from there on. */
  const shifts: [end: number, growth: number][] = [];
  let result = "";
  let copied = 0;
  for (let at = 0; at < text.length && !codes.isEmpty; at++) {
    const emoji = codes.at(text, at);
    if (!emoji) continue;
    result += text.slice(copied, at);
    const type = { "@type": "textEntityTypeCustomEmoji", custom_emoji_id: emoji.id } as const;
    entities.push({ "@type": "textEntity", offset: result.length, length: emoji.fallback.length, type });
    result += emoji.fallback;
    copied = at + 1;
    shifts.push([copied, result.length - copied]);
  }
  result += text.slice(copied);
  for (const one of validEntities(marked)) {
    const start = shifted(one.offset, shifts);
    const length = shifted(endOf(one), shifts) - start;
    entities.push({ "@type": "textEntity", offset: start, length, type: one.type });
  }
  return { text: result, entities };
}

function shifted(position: number, shifts: readonly [number, number][]): number {
  let low = 0;
  let high = shifts.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (shifts[middle]![0] <= position) low = middle + 1;
    else high = middle;
  }
  return position + (low > 0 ? shifts[low - 1]![1] : 0);
}

/** The other way round: a sent text as the controller holds it. `around` is what it will stand in. */
export function fromComposed(composed: ComposedText, codes: CustomEmojiCodes, around = ""): MarkedText {
  const source = composed.text;
  const given = composed.entities.flatMap(({ offset = 0, length = 0, type }) =>
    type ? [{ offset, length, type }] : [],
  );
  const entities = validEntities({ text: source, entities: given });
  const isEmoji = ({ type }: ComposerEntity) => type["@type"] === "textEntityTypeCustomEmoji";

  let text = "";
  let copied = 0;
  /** Which part of the source became which part of the result, where their lengths differ. */
  const replaced: { from: number; to: number; at: number; end: number }[] = [];
  const replace = (from: number, to: number, by: string) => {
    if (from < copied) return;
    text += source.slice(copied, from);
    replaced.push({ from, to, at: text.length, end: text.length + by.length });
    text += by;
    copied = to;
  };
  const known = around + source;
  const edits = entities.filter(isEmoji).map((one) => {
    const { type } = one;
    const id = type["@type"] === "textEntityTypeCustomEmoji" ? BigInt(type.custom_emoji_id ?? 0n) : 0n;
    const fallback = source.slice(one.offset, endOf(one));
    return { from: one.offset, to: endOf(one), by: codes.characterFor(BigInt(id), fallback, known) };
  });
  // Telegram would make one blank of a tab.
  for (const { 0: found, index } of source.matchAll(/\r\n?|\t/g))
    edits.push({ from: index, to: index + found.length, by: found === "\t" ? "    " : "\n" });
  for (const { from, to, by } of edits.sort((a, b) => a.from - b.from)) replace(from, to, by);
  text += source.slice(copied);

  const moved = (position: number, isEnd: boolean) => {
    const last = replaced.findLast(({ from }) => from < position);
    if (!last) return position;
    if (position >= last.to) return last.end + position - last.to;
    return isEnd ? last.end : last.at;
  };
  return {
    text,
    entities: entities
      .filter((one) => !isEmoji(one))
      .map((one) => entity(moved(one.offset, false), moved(endOf(one), true), one.type)),
  };
}
