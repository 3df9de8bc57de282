import { expect, test } from "vitest";
import { isAsShown } from "./isAsShown.ts";

const number = (value: number) => [0, 0, value >> 8, value & 255];
const letters = (text: string) => Array.from(text, (letter) => letter.charCodeAt(0));
const notes = (turn: number) => [
  ...[...letters("MM"), 0, 42, ...number(8), 0, 1],
  ...[0x01, 0x12, 0, 3, ...number(1), 0, turn, 0, 0],
];
const chunk = (name: string, content: number[]) => [
  ...[...number(content.length), ...letters(name), ...content],
  ...number(0),
];
const png = (...chunks: number[][]) => [...letters("\x89PNG\r\n\x1a\n"), ...chunks.flat()];
const size = chunk("IHDR", Array<number>(13).fill(0));
const pixels = chunk("IDAT", [0]);
const jpeg = (turn: number) => {
  const content = [...letters("Exif\0\0"), ...notes(turn)];
  return [0xff, 0xd8, 0xff, 0xe1, 0, content.length + 2, ...content, 0xff, 0xd9];
};

test.each([
  ["a PNG", png(size, pixels), true],
  ["a PNG that was held upright", png(size, chunk("eXIf", notes(1)), pixels), true],
  ["a PNG that was turned", png(size, chunk("eXIf", notes(6)), pixels), false],
  ["a JPEG that was held upright", jpeg(1), true],
  ["a JPEG that was turned", jpeg(6), false],
  ["a GIF", letters("GIF89a"), false],
])("whether others show it as it is seen here: %s", async (_, bytes, expected) => {
  expect(await isAsShown(new Blob([Uint8Array.from(bytes)]))).toBe(expected);
});
