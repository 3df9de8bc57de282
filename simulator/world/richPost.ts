/*
 * Builds the content of one long formatted message as a tree of page blocks. Small helpers wrap
 * plain strings into rich text, and rich text into paragraphs, headings, table cells and list
 * items; the exported function puts them in reading order and writes the rarer blocks out by hand.
 * The world is needed only for the picture, whose files belong to it. Nothing is sent or stored
 * here: the caller gets a finished content object.
 */
import type * as td from "../../protocol/generated/td.ts";
import { photoOf } from "../content/pictures.ts";
import { make } from "../core/make.ts";
import type { World } from "../state/World.ts";

const plain = (text: string): td.RichText => ({ "@type": "richTextPlain", text });
const bold = (text: string): td.RichText => ({ "@type": "richTextBold", text: plain(text) });
/**
 * A single text is used as it is; several are wrapped in a richTexts node, as in the sentence that
 * mixes words with the formula "r". The cast is there because checking the length doesn't tell the
 * compiler that the first element exists.
 */
const paragraph = (...texts: td.RichText[]): td.PageBlock => ({
  "@type": "pageBlockParagraph",
  text: texts.length === 1 ? (texts[0] as td.RichText) : { "@type": "richTexts", texts },
});
const heading = (text: string, size: number): td.PageBlock => ({
  "@type": "pageBlockSectionHeading",
  text: plain(text),
  size,
});

/**
 * Each cell covers exactly one row and column, so every row of the table must have the same number
 * of entries to stay rectangular.
 */
const cell = (text: string, isHeader: boolean, isNumber: boolean): td.pageBlockTableCell => ({
  "@type": "pageBlockTableCell",
  text: plain(text),
  is_header: isHeader,
  colspan: 1,
  rowspan: 1,
  align: { "@type": isNumber ? "pageBlockHorizontalAlignmentRight" : "pageBlockHorizontalAlignmentLeft" },
  valign: { "@type": "pageBlockVerticalAlignmentMiddle" },
});

/**
 * Position carries meaning: row 0 is drawn as the header, and column 1 is aligned to the right as
 * numbers. Moving the litres to another column means changing the column test in richPost too.
 */
const rows = [
  ["Plant", "Litres a day", "Mood"],
  ["Tomatoes", "1.5", "thirsty"],
  ["Courgettes", "2", "unstoppable"],
  ["Basil", "0.3", "easily offended"],
];

/**
 * Leaving isChecked out differs from passing false. "Water in the morning." gets a label and no
 * checkbox, while "Fix the tap" gets an empty checkbox.
 */
const point = (label: string, text: string, isChecked?: boolean): td.pageBlockListItem =>
  make<td.pageBlockListItem>({
    "@type": "pageBlockListItem",
    label,
    blocks: [paragraph(plain(text))],
    has_checkbox: isChecked !== undefined,
    is_checked: isChecked ?? false,
  });

/** A long post with headings, a table, a formula, lists and a picture. */
export const richPost = (world: World): td.messageRichMessage => ({
  "@type": "messageRichMessage",
  message: {
    "@type": "richMessage",
    is_rtl: false,
    is_full: true,
    blocks: [
      heading("How much water does a balcony need?", 1),
      paragraph(plain("We measured for a whole July. "), bold("The short answer: more than we thought.")),
      {
        "@type": "pageBlockTable",
        cells: rows.map((row, index) => row.map((text, column) => cell(text, index === 0, column === 1))),
        is_bordered: true,
        is_striped: true,
      },
      heading("The formula", 2),
      paragraph(
        plain("For a pot of radius "),
        { "@type": "richTextMathematicalExpression", expression: "r" },
        plain(" and height h:"),
      ),
      {
        "@type": "pageBlockMathematicalExpression",
        expression: "V = \\frac{\\pi r^2 h}{4} \\cdot \\left(1 + \\frac{T - 20}{15}\\right)",
      },
      {
        "@type": "pageBlockPhoto",
        photo: photoOf(world.files, "garden", 3),
        url: "",
        has_spoiler: false,
      },
      {
        "@type": "pageBlockList",
        items: [point("1.", "Water in the morning."), point("2.", "Water the soil, not the leaves.")],
      },
      {
        "@type": "pageBlockList",
        items: [point("", "Buy a second can", true), point("", "Fix the tap", false)],
      },
      {
        "@type": "pageBlockBlockQuote",
        blocks: [paragraph(plain("A plant that looks sad has usually been sad since Tuesday."))],
        credit: plain("Wanjirũ"),
      },
      {
        "@type": "pageBlockPreformatted",
        text: plain("for pot in balcony:\n    water(pot, litres=1.5)"),
        language: "python",
      },
      { "@type": "pageBlockDivider" },
      paragraph(plain("Questions go below.")),
    ],
  },
});
