/*
 * Checks how a long post is divided into texts and tables, joined to one formatted text again, and
 * changed by the tools of its active text. Most tests set a text and selection, use one tool and
 * compare the outcome with exact entity offsets, which count UTF-16 units.
 */
import { expect, it } from "vitest";
import type { ComposedText } from "../../model/records/TextEntityInput.ts";
import type { EntityType } from "../text/ComposerEntity.ts";
import { RichTableDraft } from "./RichTableDraft.ts";
import { RichTextComposerState } from "./RichTextComposerState.ts";

const bold: EntityType = { "@type": "textEntityTypeBold" };
const emoji: EntityType = { "@type": "textEntityTypeCustomEmoji", custom_emoji_id: 7n };
const marked = (offset: number, length: number, type: EntityType) => ({
  "@type": "textEntity" as const,
  offset,
  length,
  type,
});

/**
 * A start below zero leaves the selection as loading left it. With a start alone, the end is the
 * same and there is just a caret.
 */
function writing(text: ComposedText, start = -1, end = start): RichTextComposerState {
  const state = new RichTextComposerState(text);
  const { controller } = state.activeBlock;
  if (start >= 0) controller.value = { text: controller.text, start, end };
  return state;
}

const firstTable = (state: RichTextComposerState) =>
  state.blocks.find((block) => block instanceof RichTableDraft)!;

it("a table divides a text, whose formatting and custom emoji stay", () => {
  const text = "bold 🎈 and XX more";
  // 11 to 13 selects the XX, though it stands at 12 to 14 in the string: the custom emoji takes
  // one place in the controller but two in the formatted text.
  const state = writing({ text, entities: [marked(5, 2, emoji), marked(0, 19, bold)] }, 11, 13);
  state.insertTable();
  expect(state.blocks).toHaveLength(3);
  expect(state.activeBlock).toBe(state.blocks[2]);
  // The texts above and below stay two blocks. The gap between them is all that joins them, so the
  // second bold part begins at 12 + 2 = 14.
  state.removeTable(firstTable(state) as RichTableDraft);
  expect(state.toFormatted()).toEqual({
    text: "bold 🎈 and \n\n more",
    entities: [marked(5, 2, emoji), marked(0, 12, bold), marked(14, 5, bold)],
  });
});

it("a post that was kept has its tables again", () => {
  const state = writing({ text: "bold\n", entities: [marked(0, 4, bold)] });
  state.insertTable();
  (firstTable(state) as RichTableDraft).write(1, 0, " a|b ");
  state.insertTable();
  state.activeBlock.controller.load({ text: "\nmore\n\nbold", entities: [marked(7, 4, bold)] });
  const kept = state.toFormatted();
  const again = new RichTextComposerState(kept);
  // The blank text between the tables isn't in what was kept. It is there again because each table
  // that is read gets a text before it, even an empty one.
  expect(again.blocks.map((block) => block instanceof RichTableDraft)).toEqual([
    false,
    true,
    false,
    true,
    false,
  ]);
  // The spaces around the cell are trimmed when it is written as Markdown, and the escaped bar is
  // read as a plain one.
  expect((firstTable(again) as RichTableDraft).rows[1]).toEqual(["a|b", "", ""]);
  expect(again.toFormatted()).toEqual(kept);
});

// The first table wouldn't be written with the same lines again. The second would be, and stays
// text only because of the code entity over its first line.
it.each([
  ["another program's table", "| a | b |\n|---|:-:|\n| 1 | 2 |", []],
  ["code", "| a   | b   |\n| --- | --- |\n| 1   | 2   |", [marked(0, 13, { "@type": "textEntityTypePre" })]],
])("%s stays the text that it is", (_what, text, entities) => {
  const state = writing({ text, entities });
  expect(state.blocks).toHaveLength(1);
  expect(state.toFormatted()).toEqual({ text, entities });
});

it("blank parts leave nothing behind", () => {
  const state = writing({ text: "   ", entities: [] });
  state.insertTable();
  state.removeTable(firstTable(state) as RichTableDraft);
  state.activeBlock.controller.type(" word ");
  expect(state.toFormatted()).toEqual({ text: " word ", entities: [] });
});

// Partly selected lines count as whole ones: 3 to 7 reaches from "one" into "two", and "three"
// gets no number. A marker takes the place of the spaces that a line begins with.
it.each([
  ["several lines", "  one\ntwo\n\nthree", 3, 7, "1. one\n2. two\n\nthree"],
  ["an empty first line", "\none", 0, 0, "1. \none"],
  ["nothing", "", -1, -1, "1. "],
])("numbers %s", (_what, text, start, end, expected) => {
  const state = writing({ text, entities: [] }, start, end);
  state.activeBlock.makeList((index) => `${index + 1}. `);
  expect(state.activeBlock.controller.text).toBe(expected);
});

it("a list keeps the formatting of its lines, with the caret at the end of the last", () => {
  const state = writing({ text: "one\ntwo\nthree", entities: [marked(4, 3, bold)] }, 0, 13);
  const { controller } = state.activeBlock;
  state.activeBlock.makeList(() => "- ");
  // The bold word moves from 4 to 8: two places for the marker of the line above and two for its
  // own.
  expect(state.toFormatted()).toEqual({ text: "- one\n- two\n- three", entities: [marked(8, 3, bold)] });
  expect(controller.value.end).toBe(controller.text.length);
});

it("a heading is its whole line in bold", () => {
  const state = writing({ text: "one\ntwo\n", entities: [] }, 5);
  state.activeBlock.makeHeading("Heading");
  expect(state.toFormatted().entities).toEqual([marked(4, 3, bold)]);
  const { controller } = state.activeBlock;
  // The caret is now in the empty last line, where there is nothing to format. A bold placeholder
  // is put in instead, and typing replaces it.
  controller.value = { text: controller.text, start: 8, end: 8 };
  state.activeBlock.makeHeading("Heading");
  controller.type("three");
  expect(state.toFormatted()).toEqual({
    text: "one\ntwo\nthree",
    entities: [marked(4, 3, bold), marked(8, 5, bold)],
  });
});

it("code is made of what is selected, which stays", () => {
  const state = writing({ text: "let x", entities: [] }, 0, 5);
  state.activeBlock.insertCode();
  expect(state.toFormatted()).toEqual({
    text: "let x",
    entities: [marked(0, 5, { "@type": "textEntityTypePre" })],
  });
});

it("what moved below a table can't be brought back above it as well", () => {
  const state = writing({ text: "one two", entities: [] }, 3);
  const above = state.activeBlock.controller;
  state.insertTable();
  // With its history kept, the upper text would get " two" back while the block below the table
  // still has it.
  above.undo();
  expect(above.text).toBe("one");
});
