import { seenText } from "../../../base/seenText.ts";
import type { ComposedText, TextEntityInput } from "../../model/records/TextEntityInput.ts";
import { endOf, startOf } from "../../model/sending/composedText.ts";
import { HtmlText } from "./HtmlText.ts";
import { placeFormats } from "./placeFormats.ts";

/** Nobody reads more than that in a message, and the page would stand still. */
const longest = 2_000_000;

/** What another program copied: its plain text, with the formatting that came beside it as HTML. Some copy only that. */
export function readHtml(html: string, plain: string): ComposedText {
  const whole = seenText(plain);
  if (html === "" || html.length > longest) return { text: whole, entities: [] };
  const written = new HtmlText(html);
  // Offices end each table and paragraph with a line break, also a single cell.
  const text = whole.replace(/\n$/, "");
  const shown = text.trim() === "" ? seenText(written.lines.text) : written.withMarks(text);
  const entities = placeFormats(shown, written.lines.pieces);
  return { text: shown, entities: entities.filter((entity) => !isOwnAddress(shown, entity)) };
}

/** Telegram finds these by itself. */
function isOwnAddress(text: string, entity: TextEntityInput): boolean {
  const words = text.slice(startOf(entity), endOf(entity));
  return entity.type?.["@type"] === "textEntityTypeTextUrl" && entity.type.url === words;
}
