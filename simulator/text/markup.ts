/*
 * Turns a readable markup into formatted text for the demo's messages. One pass over the tokens
 * copies the plain parts, leaves the marks out and records entities at offsets of the text built
 * so far. Afterwards the links and phone numbers of the finished text are added, except where
 * code, a link or a mention already lies.
 */
import type * as td from "../../protocol/generated/td.ts";
import { findEntities, findPhoneNumbers } from "./findEntities.ts";

type Kind = (argument: string) => td.TextEntityType;

const marks: Readonly<Record<string, Kind>> = {
  "**": () => ({ "@type": "textEntityTypeBold" }),
  __: () => ({ "@type": "textEntityTypeItalic" }),
  "++": () => ({ "@type": "textEntityTypeUnderline" }),
  "~~": () => ({ "@type": "textEntityTypeStrikethrough" }),
  "||": () => ({ "@type": "textEntityTypeSpoiler" }),
  "``": () => ({ "@type": "textEntityTypeCode" }),
};

/**
 * The groups are, in order: mark, label, target, language, code and quote. The lookarounds keep
 * the double backtick from matching within a fence of three. Labels, code and quotes are matched
 * as a whole, so marks inside them stay as plain characters.
 */
const token =
  /(\*\*|__|\+\+|~~|\|\||(?<!`)``(?!`))|\[([^\][]+)\]\(([^)\s]+)\)|^```(\w*)\n([\s\S]*?)\n```$|^>>? ?(.*(?:\n>>? ?.*)*)$/gm;

function linkType(target: string): td.TextEntityType {
  if (target.startsWith("user:")) {
    return { "@type": "textEntityTypeMentionName", user_id: Number(target.slice(5)) };
  }
  if (target.startsWith("emoji:")) {
    // The id stays a string, since a 64-bit id may not fit exactly into a number.
    return { "@type": "textEntityTypeCustomEmoji", custom_emoji_id: target.slice(6) };
  }
  return { "@type": "textEntityTypeTextUrl", url: target };
}

/**
 * Writes the demo's texts down readably: **bold**, __italic__, ++underlined++, ~~struck~~, ||hidden||,
 * ``code``, [text](address, user:id or emoji:id), fenced code, and lines that begin with ">" (or ">>"
 * for a quote that opens).
 */
export function formatted(source: string): td.formattedText {
  let text = "";
  const entities: td.textEntity[] = [];
  // Where in the output each open mark began. A mark without a partner vanishes from the text and
  // leaves no entity.
  const open = new Map<string, number>();
  let from = 0;
  // Reaches from the offset to the present end of the text, so the content has to be appended
  // first; empty content gives no entity. For "a **b** c" the mark opens at 2, the text grows to
  // "a b", and the entity is offset 2, length 1.
  const add = (offset: number, type: td.TextEntityType) => {
    if (text.length > offset)
      entities.push({ "@type": "textEntity", offset, length: text.length - offset, type });
  };
  for (const match of source.matchAll(token)) {
    text += source.slice(from, match.index);
    from = match.index + match[0].length;
    const [, mark, label, target, language, code, quote] = match;
    const start = text.length;
    if (mark) {
      const began = open.get(mark);
      if (began === undefined) open.set(mark, start);
      else {
        open.delete(mark);
        add(began, (marks[mark] as Kind)(""));
      }
    } else if (label !== undefined && target !== undefined) {
      text += label;
      add(start, linkType(target));
    } else if (code !== undefined) {
      text += code;
      add(
        start,
        language ? { "@type": "textEntityTypePreCode", language } : { "@type": "textEntityTypePre" },
      );
    } else if (quote !== undefined) {
      // The sign of the first line lies outside the group; those of the following lines are
      // removed here.
      text += quote.replace(/\n>>? ?/g, "\n");
      const opens = match[0].startsWith(">>");
      add(start, { "@type": opens ? "textEntityTypeExpandableBlockQuote" : "textEntityTypeBlockQuote" });
    }
  }
  text += source.slice(from);
  // Bold, italics and quotes don't keep a link out: these may overlap it.
  for (const entity of [...findEntities(text), ...findPhoneNumbers(text)]) {
    const inside = entities.some(
      ({ type, offset, length }) =>
        /Code|Pre|TextUrl|Mention/.test(type["@type"]) &&
        offset < entity.offset + entity.length &&
        entity.offset < offset + length,
    );
    if (!inside) entities.push(entity);
  }
  entities.sort((a, b) => a.offset - b.offset || b.length - a.length);
  return { "@type": "formattedText", text, entities };
}
