/*
 * Finds links, mentions, hashtags and the like in plain text by regular expressions. The patterns
 * are tried one after the other over the whole text, and a match that overlaps an earlier find is
 * dropped, so the order of the list decides who wins. Phone numbers have a function of their own
 * and are not part of the general search.
 */
import type * as td from "../../protocol/generated/td.ts";

const domains = "com|org|net|io|dev|me|info|app|bar|de|fr|es|it|uk|eu|jp|cn|kr|ru|рф|il|sa|museum|example";
/**
 * The lookahead after the domain refuses a name that goes on, so "example.community" isn't taken
 * for "example.com", while the full stop of a sentence may follow. Four groups of digits pass as
 * an address whatever their values, and a port may follow either form.
 */
const host = `(?:(?:[\\p{L}\\p{N}-]+\\.)+(?:${domains})(?![\\p{L}\\p{N}_-]|\\.[\\p{L}\\p{N}])|(?:\\d{1,3}\\.){3}\\d{1,3})(?::\\d+)?`;

/** Marks at the end belong to the sentence, and so does a bracket that the link doesn't open. */
function trimLink(link: string): string {
  // "site.org/a)." loses the full stop and then the bracket, as nothing opens it; "site.org/a_(b)"
  // keeps its bracket because the counts are equal.
  const trimmed = link.replace(/[.,;:!?'\]]+$/, "");
  const opens = trimmed.split("(").length >= trimmed.split(")").length;
  return trimmed.endsWith(")") && !opens ? trimLink(trimmed.slice(0, -1)) : trimmed;
}

const finders: readonly (readonly [RegExp, (text: string) => td.TextEntityType])[] = [
  [/[\w.+-]+@[\w-]+(?:\.[\w-]+)+/giu, () => ({ "@type": "textEntityTypeEmailAddress" })],
  [
    new RegExp(
      `(?<![\\p{L}\\p{N}_@.-])(?:(?:tg|ton)://[^\\s<>"]+|(?:(?:https?|ftp)://)?${host}(?:[/?#][^\\s<>"«»]*)?)`,
      "giu",
    ),
    () => ({ "@type": "textEntityTypeUrl" }),
  ],
  [/(?<![\p{L}\p{N}_/@.])@[a-z][a-z0-9_]{3,31}\b/giu, () => ({ "@type": "textEntityTypeMention" })],
  [
    /(?<![\p{L}\p{N}_/&])#[\p{L}\p{N}_·]*\p{L}[\p{L}\p{N}_·]*/gu,
    () => ({ "@type": "textEntityTypeHashtag" }),
  ],
  [/(?<![\p{L}\p{N}_$])\$[A-Z]{3,8}\b/gu, () => ({ "@type": "textEntityTypeCashtag" })],
  [
    /(?<![\p{L}\p{N}_/<>])\/[a-z0-9_]{1,64}(?:@[a-z][a-z0-9_]{2,31})?(?![\p{L}\p{N}_/])/giu,
    () => ({ "@type": "textEntityTypeBotCommand" }),
  ],
  [/(?<!\d)\d{4}(?:[ -]?\d{4}){3}(?!\d)/gu, () => ({ "@type": "textEntityTypeBankCardNumber" })],
  [
    /(?<![\p{L}\d:.])(?:\d{1,2}:[0-5]\d|\d{1,4}):[0-5]\d(?![\p{L}\d:])/gu,
    (text) => ({
      "@type": "textEntityTypeMediaTimestamp",
      media_timestamp: text.split(":").reduce((sum, part) => sum * 60 + Number(part), 0),
    }),
  ],
];

/**
 * After the plus come 9 to 19 characters, blanks, brackets and hyphens included, with a digit at
 * both ends.
 */
const phoneNumber = /(?<![\p{N}.])\+\d[\d ()-]{7,17}\d(?!\d)/gu;

/** Phone numbers are marked by the server, not by TDLib. */
export function findPhoneNumbers(text: string): td.textEntity[] {
  return [...text.matchAll(phoneNumber)].map((match) => ({
    "@type": "textEntity",
    offset: match.index,
    length: match[0].length,
    type: { "@type": "textEntityTypePhoneNumber" },
  }));
}

/** Entities that TDLib finds by itself in any text. */
export function findEntities(text: string): td.textEntity[] {
  const found: td.textEntity[] = [];
  for (const [pattern, type] of finders) {
    for (const match of text.matchAll(pattern)) {
      const kind = type(match[0]);
      const length = kind["@type"] === "textEntityTypeUrl" ? trimLink(match[0]).length : match[0].length;
      const entity: td.textEntity = { "@type": "textEntity", offset: match.index, length, type: kind };
      // Ends are exclusive, so entities that merely touch don't overlap. A link is compared by its
      // trimmed length.
      const overlaps = found.some(
        (other) => other.offset < match.index + entity.length && match.index < other.offset + other.length,
      );
      if (!overlaps) found.push(entity);
    }
  }
  return found.sort((a, b) => a.offset - b.offset);
}
