import { markdownText } from "../../records/parse/text/markdownText.ts";
import { FormattedTextPayload } from "./FormattedTextPayload.ts";

/** Marks don't nest, and one without a partner stays in the text. */
export function parseTelegramMarkdown(source: string): FormattedTextPayload {
  const { text, entities } = markdownText(source) ?? { text: source, entities: [] };
  return new FormattedTextPayload(
    text,
    entities.map(({ type, ...range }) => ({ "@type": "textEntity", ...range, type: { "@type": type } })),
  );
}
