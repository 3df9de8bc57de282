import { markdownText } from "../../records/parse/text/markdownText.ts";
import type { ComposedText } from "../model/records/TextEntityInput.ts";
import { composedText } from "../model/sending/composedText.ts";

/** Marks don't nest, and one without a partner stays in the text. */
export function parseTelegramMarkdown(source: string): ComposedText {
  return composedText(markdownText(source) ?? { text: source, entities: [] });
}
