import { chance, pick, whole } from "../../simulator/core/random.ts";
import { EmojiTextEditingController } from "../../src/chat/composer/text/EmojiTextEditingController.ts";

const pieces = [
  ..."ab \n",
  "word ",
  "😀",
  "😁",
  "👍🏽",
  "👍",
  "🏾",
  "1️⃣",
  "🧑🏽‍🚀",
  "🇸🇪",
  "🇪🇸",
  "שלום",
  "日本",
  "é",
  "\u200d",
];
const formats = [
  "textEntityTypeBold",
  "textEntityTypeItalic",
  "textEntityTypeUnderline",
  "textEntityTypeSpoiler",
] as const;

/** What a restless user does to a text; the same seed does the same. */
export function randomEdits(
  seed: number,
  count: number,
  check: (controller: EmojiTextEditingController, what: string) => void,
): EmojiTextEditingController {
  const controller = new EmojiTextEditingController();
  for (let step = 0; step < count; step++) {
    const random = (below: number, salt: number) => whole(below, seed, step, salt);
    const piece = pick(pieces, seed, step, 1);
    const { text } = controller;
    const start = wholeCharacter(text, random(text.length + 1, 2));
    const end = chance(seed, step, 3) < 0.4 ? start : wholeCharacter(text, start + random(12, 4));
    const format = pick(formats, seed, step, 5);
    controller.value = { text, start, end };
    const edits: Record<string, () => void> = {
      type: () => controller.type(piece),
      delete: () => controller.type(""),
      overwrite: () => {
        const caret = start + piece.length;
        controller.value = { text: text.slice(0, start) + piece + text.slice(end), start: caret, end: caret };
      },
      insert: () => controller.insertFormattedText(piece, random(2, 6) ? format : undefined),
      emoji: () =>
        controller.insertCustomEmoji(BigInt(1 + random(5, 7)), pick(["😀", "👍🏽", ""], seed, step, 8)),
      format: () => controller.toggleFormat(format),
      "format again": () => controller.toggleFormat(format),
      undo: () => controller.undo(),
      redo: () => controller.redo(),
      paste: () => controller.insertComposed(controller.selectedText()),
    };
    const names = Object.keys(edits);
    const name = pick(names, seed, step, 9);
    edits[name]!();
    check(controller, `step ${step}, ${name} ${JSON.stringify(piece)} at ${start} to ${end}`);
  }
  return controller;
}

function wholeCharacter(text: string, position: number): number {
  const isHalf = (text.charCodeAt(position) & 0xfc00) === 0xdc00;
  return Math.min(text.length, isHalf ? position + 1 : position);
}
