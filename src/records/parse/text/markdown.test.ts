/*
 * Checks how simple markdown and pipe tables in plain text become shown text with entities. The
 * first group calls markdownText directly and also covers containsPublicMention. The second goes
 * through withMarkdownTables, where a table stays in the text as words parted by tabs and line
 * breaks, under an entity that holds its rows. Both groups pair sources that must be read with
 * lookalikes that must stay untouched.
 */
import { describe, expect, it } from "vitest";
import type { MessageTextEntity } from "../../MessageTextEntity.ts";
import { containsPublicMention, markdownText } from "./markdownText.ts";
import { withMarkdownTables } from "./withMarkdownTables.ts";

describe("simple markdown", () => {
  // Offsets count in the shown text, after the markers are gone: the bold in "Hello **world**"
  // starts at 6, not at 8. The comparison is exact, so a second entity would fail a case.
  it.each([
    ["Hello **world**", "Hello world", "textEntityTypeBold", 6, 5],
    ["```a```", "a", "textEntityTypePre", 0, 1],
    ["`a`!", "a!", "textEntityTypeCode", 0, 1],
    ["__a *b* c__", "a *b* c", "textEntityTypeUnderline", 0, 7],
    ["a __word__ here", "a word here", "textEntityTypeUnderline", 2, 4],
    ["a (*b_c* d)", "a (b_c d)", "textEntityTypeItalic", 3, 3],
    ["这是**重点**内容", "这是重点内容", "textEntityTypeBold", 2, 2],
    ["__init__ is **called**", "__init__ is called", "textEntityTypeBold", 12, 6],
    ["****a**", "**a", "textEntityTypeBold", 2, 1],
  ])("%s", (source, text, type, offset, length) => {
    expect(markdownText(source)).toEqual({ text, entities: [{ type, offset, length }] });
  });

  it("takes the first line of code for its language", () => {
    const type = "textEntityTypePreCode";
    // "so " puts the code at 3, and "int a;" is 6 long; the language and its line break are in
    // neither the text nor the length.
    const entities = [{ type, language: "c++", offset: 3, length: 6 }];
    expect(markdownText("so ```c++\nint a;``` it is")).toEqual({ text: "so int a; it is", entities });
  });

  // These fail for different reasons: a blank behind the opening marker, a letter before it, a
  // backslash, no partner, or a name from code such as "__init__". The result is undefined, not
  // the same text with an empty list.
  it.each([
    "plain",
    "a ** b",
    "**  **",
    "~a~",
    "*",
    "blue_sky_42",
    "2*3*4",
    "2**3**4",
    "** a **b",
    "a~~b~~c",
    "def __init__(self, *args, **kwargs): self.__x__ = __name__",
    "2 * 3 * 4",
    "\\*a*",
    "price* and rate*",
  ])("leaves %j alone", (text) => {
    expect(markdownText(text)).toBeUndefined();
  });

  it("knows a public mention from an address or a short name", () => {
    expect(containsPublicMention("ask @support_team")).toBe(true);
    expect(["me@example.com", "@abc", "@@name"].some(containsPublicMention)).toBe(false);
  });
});

describe("pipe tables", () => {
  const read = (text: string, entities: readonly MessageTextEntity[] = []) =>
    withMarkdownTables({ text, entities });
  const cells = (source: string) => {
    const { text, entities } = read(source);
    // The start and end of a cell count from the start of its table, so the table's offset has to
    // be added.
    const words = ({ offset, rows }: MessageTextEntity) =>
      rows!.map((row) => row.map(({ start, end }) => text.slice(offset + start, offset + end)));
    return entities.map(words);
  };
  const mark = (type: string, offset: number, length: number) => ({
    type: `textEntityType${type}`,
    offset,
    length,
  });

  it("stand among their words, without their bars", () => {
    const { text, entities } = read("Now:\n| A | B |\n|---|:---:|\n| 1 | 2 |\nLater");
    expect(text).toBe("Now:\nA\tB\n1\t2\nLater");
    const [table] = entities;
    // The entity ends with the last cell and takes in no line break around the table.
    expect(text.slice(table!.offset, table!.offset + table!.length)).toBe("A\tB\n1\t2");
    expect(table!.rows!.map((row) => row.map(({ isHeader }) => isHeader))).toEqual([
      [true, true],
      [false, false],
    ]);
  });

  it("leave what is marked before, behind, within and around them on its words", () => {
    const source = "one\n| a | **|\n|---|---|\n| 1 | 2 |\n\ntwo";
    // The first place of the words is taken, so they must not occur earlier in the source.
    const marked = (type: string, words: string) => mark(type, source.indexOf(words), words.length);
    const { text, entities } = read(source, [
      marked("Bold", "one"),
      marked("Italic", "2"),
      marked("Underline", "two"),
      mark("Spoiler", 0, source.length),
    ]);
    // Comparing the covered words instead of numbers shows that each mark still lies on its text
    // after the bars are gone.
    const words = entities.map(({ type, offset, length }) => [
      type.replace("textEntityType", ""),
      text.slice(offset, offset + length),
    ]);
    expect(words).toEqual([
      ["Bold", "one"],
      ["Italic", "2"],
      ["Underline", "two"],
      ["Spoiler", "one\na\t**\n1\t2\n\ntwo"],
      ["pageBlockTable", "a\t**\n1\t2"],
    ]);
  });

  it("several may stand in a text, with rows of any length and escaped bars", () => {
    // The second row has three cells under a header of two, the escaped bar stays within its cell,
    // blanks before a header do no harm, and two bars side by side make an empty cell.
    expect(cells("|a|b|\n|---|---|\n|1\\|2|3|4|\ntext\n  |c||\n|---|---|\n|5|6|")).toEqual([
      [
        ["a", "b"],
        ["1|2", "3", "4"],
      ],
      [
        ["c", ""],
        ["5", "6"],
      ],
    ]);
  });

  it.each([
    ["no body row", "|a|b|\n|---|---|"],
    ["a separator of two dashes", "|a|b|\n|--|---|\n|1|2|"],
    ["a separator of one cell", "|a|b|\n|---|\n|1|2|"],
    ["a header without outer bars", "a|b\n---|---\n|1|2|"],
    ["only bars", "|\n---|---\n|"],
  ])("are none with %s", (_name, text) => {
    expect(read(text)).toEqual({ text, entities: [] });
  });

  it("are none in code", () => {
    const text = "|a|b|\n|---|---|\n|1|2|";
    // Code around the whole table keeps it as typed, whichever of the three types it has.
    for (const type of ["Pre", "PreCode", "Code"])
      expect(read(text, [mark(type, 0, text.length)]).text).toBe(text);
    // Code on the single letter "a" within a cell doesn't stop the table from being read.
    expect(read(text, [mark("Code", 1, 1)]).text).toBe("a\tb\n1\t2");
  });
});
