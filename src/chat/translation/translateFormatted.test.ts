import { expect, it } from "vitest";
import type { MessageTextEntity } from "../../records/MessageTextEntity.ts";
import type { FormattedText } from "../../records/parse/text/FormattedText.ts";
import { withMarkdownTables } from "../../records/parse/text/withMarkdownTables.ts";
import { translateFormatted } from "./translateFormatted.ts";

/** Marks a text like this: "see {Spoiler:the end}". */
function marked(source: string): FormattedText {
  const entities: FormattedText["entities"][number][] = [];
  const open: { offset: number; type: string }[] = [];
  let text = "";
  // The group in the pattern keeps the marks among the parts: "see {Spoiler:the end}" gives an
  // entity at offset 4 with length 7.
  for (const part of source.split(/(\{\w+:|\})/)) {
    const type = /^\{(\w+):$/.exec(part)?.[1];
    if (type) open.push({ offset: text.length, type: `textEntityType${type}` });
    else if (part === "}") {
      // The mark opened last closes first, which lets a spoiler stand inside a quote.
      const { offset, ...entity } = open.pop()!;
      entities.push({ ...entity, offset, length: text.length - offset });
    } else text += part;
  }
  return { text, entities };
}

/**
 * Cuts off the 14 characters of "textEntityType". Sorting makes the order of the entities
 * irrelevant, as borders come before those found again.
 */
const asMarked = ({ text, entities }: FormattedText) =>
  entities
    .map(({ offset, length, type }) => `${type.slice(14)}: ${text.slice(offset, offset + length)}`)
    .sort();

/** Turns the words around, and code into something else if asked for. */
const turning =
  (spoilsCode = false) =>
  async (text: string) =>
    (spoilsCode ? text.replace("npm", "np m") : text)
      .toUpperCase()
      .replace("NPM TEST", "npm test")
      .split(/ (?!test)/)
      .reverse()
      .join(" ");

it.each([
  [
    "what was covered",
    "he was {Spoiler:the old gardener} all along",
    "WAS HE GARDENER OLD THE ALONG ALL",
    ["Spoiler: GARDENER OLD THE"],
  ],
  [
    "covered words in a quote",
    "{BlockQuote:who {Spoiler:did it}?}\nshe did",
    "WHO IT DID?\nDID SHE",
    ["BlockQuote: WHO IT DID?", "Spoiler: IT DID"],
  ],
  ["blocks of code", "run\n{PreCode:let a = 1}\nnow", "RUN\nlet a = 1\nNOW", ["PreCode: let a = 1"]],
  ["code in a sentence", "run {Code:npm test} first", "FIRST npm test RUN", ["Code: npm test"]],
])("keeps %s in its place", async (_, source, text, entities) => {
  const translated = await translateFormatted(marked(source), turning());
  expect([translated.text, asMarked(translated)]).toEqual([text, entities]);
});

it("translates around code that doesn't come back as it was", async () => {
  // "npm" comes back as "NP M", so the code isn't found and the words before and after it are
  // asked for separately.
  const translated = await translateFormatted(marked("run it: {Code:npm test} at first"), turning(true));
  expect([translated.text, asMarked(translated)]).toEqual(["IT: RUN npm test FIRST AT", ["Code: npm test"]]);
});

it("asks nobody about emoji", async () => {
  const source = marked("{Spoiler:🎉 1:0}");
  // The translator rejects, so asking it even once would fail the test.
  expect(await translateFormatted(source, () => Promise.reject(new Error("asked")))).toEqual(source);
});

it("translates a table cell by cell", async () => {
  const source = withMarkdownTables({
    text: "My list:\n|red apples|2|\n|---|---|\n|ripe pears|3|\nall",
    entities: [],
  });
  const { text, entities } = await translateFormatted(source, turning());
  // Cells count from the start of their table, hence the added offset below.
  const [{ offset, rows }] = entities as [MessageTextEntity];
  const cells = rows!.map((row) => row.map(({ start, end }) => text.slice(offset + start, offset + end)));
  expect([text, cells]).toEqual([
    "LIST: MY\nAPPLES RED\t2\nPEARS RIPE\t3\nALL",
    [
      ["APPLES RED", "2"],
      ["PEARS RIPE", "3"],
    ],
  ]);
});
