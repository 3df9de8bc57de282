import { describe, expect, it } from "vitest";
import { extractMarkdownTables } from "./extractMarkdownTables.ts";
import { containsPublicMention, markdownText } from "./markdownText.ts";

describe("simple markdown", () => {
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
  const cells = (text: string) =>
    extractMarkdownTables(text, []).tables.map(({ rows }) => rows.map((row) => row.map((cell) => cell.text)));

  it("takes a table out and marks its header", () => {
    const { text, tables } = extractMarkdownTables("| A | B |\n|---|:---:|\n| 1 | 2 |", []);
    expect(text).toBe("");
    expect(tables[0]!.rows).toEqual([
      [
        { text: "A", entities: [], isHeader: true },
        { text: "B", entities: [], isHeader: true },
      ],
      [
        { text: "1", entities: [], isHeader: false },
        { text: "2", entities: [], isHeader: false },
      ],
    ]);
  });

  it("moves the entities behind a table and drops those inside it", () => {
    const table = "|A|B|\n---|---\n|1|2|\n\n";
    const bold = (offset: number, length: number) => ({ type: "textEntityTypeBold", offset, length });
    const source = `one\n${table}two`;
    const { text, entities } = extractMarkdownTables(source, [
      bold(0, 3),
      bold(2, 4),
      bold(5, 1),
      bold(4 + table.length, 3),
    ]);
    expect(text).toBe("one\ntwo");
    expect(entities).toEqual([bold(0, 3), bold(4, 3)]);
  });

  it("finds several tables, rows of any length and escaped bars", () => {
    expect(cells("|a|b|\n|---|---|\n|1\\|2|3|4|\ntext\n|c||\n|---|---|\n|5|6|")).toEqual([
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
  ])("is none with %s", (_name, text) => {
    expect(extractMarkdownTables(text, [])).toEqual({ text, entities: [], tables: [] });
  });
});
