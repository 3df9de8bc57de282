/*
 * Drives a formatting controller through seeded random edits and checks its ranges whenever
 * `randomEdits` calls back. After the rules for single ranges, the controller's output is loaded
 * into a fresh one, which must give the same back. A failure names its seed, so that the same
 * series can be run again.
 */
import { expect, it } from "vitest";
import { endOf } from "../../src/chat/composer/text/ComposerEntity.ts";
import { EmojiTextEditingController } from "../../src/chat/composer/text/EmojiTextEditingController.ts";
import type { ComposedText } from "../../src/chat/model/records/TextEntityInput.ts";
import { randomEdits } from "./randomEdits.ts";

it("formatting keeps its rules under any edits", () => {
  for (let seed = 1; seed <= 150; seed++) {
    randomEdits(seed, 60, (controller, what) => {
      const { text, entities } = controller;
      const problem = () => `seed ${seed}, ${what}: ${JSON.stringify({ text, entities })}`;
      const edges = new Set<string>();
      const insides = insidesOfEmoji(text);
      for (const one of entities) {
        if (one.offset < 0 || one.length < 1 || endOf(one) > text.length)
          expect.fail(`outside, ${problem()}`);
        // Two ranges of one type may not share an edge: bold 0 to 4 and bold 4 to 8 both give
        // "textEntityTypeBold 4" and should have been one range. A range can't clash with itself,
        // as its length is at least 1.
        for (const edge of [one.offset, endOf(one)]) {
          const name = `${one.type["@type"]} ${edge}`;
          if (edges.has(name)) expect.fail(`not joined, ${problem()}`);
          edges.add(name);
          if (insides.has(edge)) expect.fail(`half an emoji, ${problem()}`);
        }
      }
      const sent = controller.toFormatted();
      const again = new EmojiTextEditingController();
      again.load(sent);
      expect(inOrder(again.toFormatted()), problem()).toEqual(inOrder(sent));
    });
  }
});

/** Ranges of the same place may come in any order. */
const inOrder = ({ text, entities }: ComposedText) => [
  text,
  entities.map(({ offset, length, type }) => `${offset} ${length} ${Object.values(type!).join(" ")}`).sort(),
];

const characters = new Intl.Segmenter(undefined, { granularity: "grapheme" });
/**
 * `RGI_Emoji` matches whole sequences of characters, which needs the `v` flag.
 */
const emoji = /\p{RGI_Emoji}/v;

function insidesOfEmoji(text: string): ReadonlySet<number> {
  const found = new Set<number>();
  for (const { segment, index } of characters.segment(text)) {
    // In "a🙂" the emoji starts at 1 and is two units long, so only 2 is forbidden; its start and
    // its end, 3, stay allowed.
    if (emoji.test(segment)) for (let at = 1; at < segment.length; at++) found.add(index + at);
  }
  return found;
}
