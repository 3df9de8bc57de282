import { keepingBlanks } from "../../base/keepingBlanks.ts";
import { MessageTextEntity } from "../../records/MessageTextEntity.ts";
import type { FormattedText } from "../../records/parse/text/FormattedText.ts";

type Translate = (text: string) => Promise<string>;

/** These stand apart from what is around them, and what is covered must not get among the other words. */
const apart: ReadonlySet<string> = new Set([
  "textEntityTypeSpoiler",
  "textEntityTypePre",
  "textEntityTypePreCode",
  "textEntityTypeBlockQuote",
  "textEntityTypeExpandableBlockQuote",
]);

/** These are the same in every language. */
const fixed: ReadonlySet<string> = new Set([
  "textEntityTypePre",
  "textEntityTypePreCode",
  "textEntityTypeCode",
  "textEntityTypeMathematicalExpression",
  "textEntityTypeUrl",
  "textEntityTypeEmailAddress",
  "textEntityTypePhoneNumber",
  "textEntityTypeMention",
  "textEntityTypeBotCommand",
]);

/** These are found again where a translator leaves their words as they are. */
const findable: ReadonlySet<string> = new Set([
  ...fixed,
  "textEntityTypeCustomEmoji",
  "textEntityTypeMentionName",
  "textEntityTypeTextUrl",
]);

/** Each cell of a table is a question of its own: a longer one stays as it is. */
const mostCells = 40;

export const standsApart = (entity: MessageTextEntity): boolean =>
  apart.has(entity.type) || MessageTextEntity.isPageBlock(entity);

const isFixed = (entity: MessageTextEntity) =>
  fixed.has(entity.type) || (MessageTextEntity.isPageBlock(entity) && !isShortTable(entity));

const isShortTable = ({ rows }: MessageTextEntity) => rows !== undefined && rows.flat().length <= mostCells;

/** Has a text translated by somebody who knows nothing of formatting. Spoilers stay covered, and code is left alone. */
export function translateFormatted(source: FormattedText, translate: Translate): Promise<FormattedText> {
  return translateParts(source, source.entities.filter(standsApart), translate);
}

/** Each part between the borders of some entities is translated for itself, so these stand where they stood. */
async function translateParts(
  { text, entities }: FormattedText,
  borders: readonly MessageTextEntity[],
  translate: Translate,
): Promise<FormattedText> {
  const cuts = new Set([
    0,
    text.length,
    ...borders.flatMap(({ offset, length, rows = [] }) => [
      offset,
      offset + length,
      ...rows.flat().flatMap(({ start, end }) => [offset + start, offset + end]),
    ]),
  ]);
  const [first = 0, ...ends] = [...cuts].sort((a, b) => a - b);
  const places = new Map([[first, 0]]);
  const found: MessageTextEntity[] = [];
  let translated = "";
  let start = first;
  for (const end of ends) {
    const part = { text: text.slice(start, end), entities: within(entities, borders, start, end) };
    const isLeft = borders.some((entity) => isFixed(entity) && touches(entity, start, end));
    const result = isLeft ? part : await translatePart(part, translate);
    found.push(...moved(result.entities, translated.length));
    translated += result.text;
    places.set(end, translated.length);
    start = end;
  }
  const kept = borders.map((entity) => {
    const offset = places.get(entity.offset)!;
    const placeOf = (at: number) => places.get(entity.offset + at)! - offset;
    const rows = entity.rows?.map((row) =>
      row.map((cell) => ({ ...cell, start: placeOf(cell.start), end: placeOf(cell.end) })),
    );
    return { ...entity, offset, length: placeOf(entity.length), ...(rows && { rows }) };
  });
  return { text: translated, entities: [...kept, ...found] };
}

const moved = (entities: readonly MessageTextEntity[], by: number) =>
  entities.map((entity) => ({ ...entity, offset: entity.offset + by }));

const touches = ({ offset, length }: MessageTextEntity, start: number, end: number) =>
  offset < end && offset + length > start;

/** What else a part has of the entities. */
function within(
  entities: readonly MessageTextEntity[],
  borders: readonly MessageTextEntity[],
  start: number,
  end: number,
): MessageTextEntity[] {
  return entities
    .filter((entity) => touches(entity, start, end) && !borders.includes(entity))
    .map((entity) => {
      const offset = Math.max(entity.offset, start);
      return {
        ...entity,
        offset: offset - start,
        length: Math.min(entity.offset + entity.length, end) - offset,
      };
    });
}

async function translatePart(source: FormattedText, translate: Translate): Promise<FormattedText> {
  // Emoji and numbers need no translator.
  if (!/\p{L}/u.test(source.text)) return source;
  const text = await keepingBlanks(source.text, translate);
  const entities = findAgain(source, text);
  const lost = source.entities.filter((entity) => isFixed(entity) && !entities.has(entity));
  if (lost.length > 0) return translateParts(source, source.entities.filter(isFixed), translate);
  return { text, entities: [...entities.values()] };
}

/** Where a translation has the words of each entity that it left as they were. */
function findAgain({ text, entities }: FormattedText, translated: string) {
  const found = new Map<MessageTextEntity, MessageTextEntity>();
  const searchedTo = new Map<string, number>();
  for (const entity of entities.filter(({ type }) => findable.has(type))) {
    const words = text.slice(entity.offset, entity.offset + entity.length);
    const offset = indexOfWords(translated, words, searchedTo.get(words) ?? 0);
    if (offset < 0) continue;
    searchedTo.set(words, offset + words.length);
    found.set(entity, { ...entity, offset });
  }
  return found;
}

/** Not in the middle of a longer word. */
function indexOfWords(text: string, words: string, from: number): number {
  const isLetter = (character = "") => /[\p{Script=Latin}\p{N}_]/u.test(character);
  const isInWord = (at: number) => isLetter(text[at - 1]) && isLetter(text[at]);
  let at = text.indexOf(words, from);
  while (at >= 0 && (isInWord(at) || isInWord(at + words.length))) at = text.indexOf(words, at + 1);
  return at;
}
