import { describe, expect, it } from "vitest";
import type { MessageTextEntity } from "../../../records/MessageTextEntity.ts";
import { splitSegments } from "./splitSegments.ts";

const entity = (type: string, offset: number, length: number, more = {}): MessageTextEntity => ({
  type: `textEntityType${type}`,
  offset,
  length,
  ...more,
});
const short = (entities: MessageTextEntity[], start: number, end: number) =>
  splitSegments(entities, start, end).map((segment) => [
    segment.start,
    segment.end,
    segment.entities.map(({ type }) => type.replace("textEntityType", "")).join("+"),
  ]);

describe("formatting across formatting", () => {
  it.each([
    [
      "overlapping",
      [entity("Bold", 0, 5), entity("Italic", 3, 5)],
      [
        [0, 3, "Bold"],
        [3, 5, "Bold+Italic"],
        [5, 8, "Italic"],
        [8, 11, ""],
      ],
    ],
    [
      "reaching out of the text",
      [entity("Bold", -4, 6), entity("Italic", 9, 99), entity("Code", 50, 2)],
      [
        [0, 2, "Bold"],
        [2, 9, ""],
        [9, 11, "Italic"],
      ],
    ],
  ])("%s", (_, entities, expected) => {
    expect(short(entities, 0, 11)).toEqual(expected);
  });

  it("keeps to a part of the text", () => {
    expect(short([entity("Bold", 0, 6)], 4, 8)).toEqual([
      [4, 6, "Bold"],
      [6, 8, ""],
    ]);
  });

  it("draws a custom emoji once, whatever cuts through it, and not one that is cut off", () => {
    const emoji = entity("CustomEmoji", 2, 4, { customEmojiId: 7n });
    const cut = [emoji, entity("Bold", 0, 4)];
    expect(
      splitSegments(cut, 0, 8).map(({ start, end, customEmojiId }) => [start, end, customEmojiId]),
    ).toEqual([
      [0, 2, undefined],
      [2, 6, 7n],
      [6, 8, undefined],
    ]);
    expect(splitSegments([emoji], 0, 4).some(({ customEmojiId }) => customEmojiId)).toBe(false);
  });

  it("lets a thousand entities across each other cost little", () => {
    const crowd = Array.from({ length: 1000 }, (_, index) => entity("Bold", index, 2000));
    const segments = splitSegments(crowd, 0, 4000);
    expect(segments.at(-1)!.end).toBe(4000);
    expect(segments.reduce((sum, segment) => sum + segment.entities.length, 0)).toBeLessThan(100_000);
  });
});
