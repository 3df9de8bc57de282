/** A text for views that have room for one line, or for few: its line breaks become spaces. */
export function oneLine(text = ""): string {
  return text.trim().replace(/\s*[\r\n]\s*/g, " ");
}
