import type { TdObject } from "../../tdlib/TdObject.ts";
import { FormattedTextPayload } from "./FormattedTextPayload.ts";

/** Longer marks come before those that they begin with. */
const marks = [
  ["```", "textEntityTypePre"],
  ["~~", "textEntityTypeStrikethrough"],
  ["**", "textEntityTypeBold"],
  ["__", "textEntityTypeUnderline"],
  ["`", "textEntityTypeCode"],
  ["*", "textEntityTypeItalic"],
  ["_", "textEntityTypeItalic"],
] as const;

/** Marks don't nest, and one without a partner stays in the text. */
export function parseTelegramMarkdown(source: string): FormattedTextPayload {
  const entities: TdObject[] = [];
  // A mark that wasn't closed once has no partner further on either.
  const unclosed = new Set<string>();
  let text = "";
  let at = 0;
  while (at < source.length) {
    const found = marks.find(([mark]) => source.startsWith(mark, at));
    const inner = found && !unclosed.has(found[0]) ? between(source, at, found[0]) : undefined;
    if (found && inner === undefined) unclosed.add(found[0]);
    if (!found || !inner?.trim()) {
      text += source[at];
      at++;
      continue;
    }
    const [mark, type] = found;
    entities.push({
      "@type": "textEntity",
      offset: text.length,
      length: inner.length,
      type: { "@type": type },
    });
    text += inner;
    at += inner.length + 2 * mark.length;
  }
  return new FormattedTextPayload(text, entities);
}

/** What stands between the mark and the next one like it. */
function between(source: string, at: number, mark: string): string | undefined {
  const start = at + mark.length;
  const end = source.indexOf(mark, start);
  return end < 0 ? undefined : source.slice(start, end);
}
