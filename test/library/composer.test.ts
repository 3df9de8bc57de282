/*
 * Takes the formatted text that seeded random edits make, has the library parse it as Markdown,
 * and checks that every kind of formatting still covers the same letters.
 */
import { expect, it } from "vitest";
import type { ComposedText } from "../../src/chat/model/records/TextEntityInput.ts";
import { randomEdits } from "../composer/randomEdits.ts";
import { describeLibrary } from "../telegram/describeLibrary.ts";
import { withLibrary } from "./withLibrary.ts";

/** The letters that each kind of formatting covers; the library leaves out blanks at the edges. */
function covered({ text, entities }: ComposedText): Record<string, string> {
  const letters: Record<string, string> = {};
  for (const { offset = 0, length = 0, type } of entities) {
    const part = text.slice(offset, offset + length).replace(/\s+/g, "");
    const name = type?.["@type"] ?? "";
    // Pieces of one kind are joined, so bold over "ab " and "cd" gives "abcd", just as one bold
    // entity over "ab cd" does. Blank pieces leave no key.
    if (part) letters[name] = (letters[name] ?? "") + part;
  }
  return letters;
}

describeLibrary("what the composer makes", () => {
  it("is taken by the library with all its formatting", () =>
    withLibrary(async (td) => {
      await td.start();
      for (let seed = 1; seed <= 300; seed++) {
        const composed = randomEdits(seed, 25, () => {}).toFormatted();
        // Blanks alone would leave no letters to compare.
        if (composed.text.trim() === "") continue;
        const parsed = await td.query({
          "@type": "parseMarkdown",
          text: { "@type": "formattedText", ...composed },
        });
        // The seed in the message is enough to make a failing text again.
        expect(covered(parsed as unknown as ComposedText), JSON.stringify([seed, composed.text])).toEqual(
          covered(composed),
        );
      }
    }));
});
