/*
 * Checks the Markdown that a table draft writes and reads back, and the limits on its size. The
 * first test goes the whole way round: from a draft to lines within a longer text, to the table
 * that is shown for them, and to a draft again.
 */
import { expect, it } from "vitest";
import { withMarkdownTables } from "../../../records/parse/text/withMarkdownTables.ts";
import { RichTableDraft } from "./RichTableDraft.ts";

it("a new table is sent as lines of the same width, which show it again", () => {
  const table = new RichTableDraft();
  expect(table.toMarkdown()).toBe(
    [
      "| Column 1 | Column 2 | Column 3 |",
      "| -------- | -------- | -------- |",
      "|          |          |          |",
      "|          |          |          |",
    ].join("\n"),
  );
  table.removeColumn();
  table.write(0, 0, " a|b\n");
  table.write(0, 1, "");
  // Each emoji is two UTF-16 units, so this cell has length 4 and gives its column four dashes
  // instead of the least, three.
  table.write(1, 1, "😀😀");
  const text = `before\n\n${table.toMarkdown()}\n\nafter`;
  expect(text).toContain("| a\\|b |      |\n| ---- | ---- |\n|      | 😀😀 |\n");
  const shown = withMarkdownTables({ text, entities: [] });
  expect(shown.text).toBe("before\n\na|b\t\n\t😀😀\n\t\n\nafter");
  expect(shown.entities[0]!.rows!.map((row) => row.length)).toEqual([2, 2, 2]);
  expect(RichTableDraft.of(table.toMarkdown())!.rows).toEqual([
    ["a|b", ""],
    ["", "😀😀"],
    ["", ""],
  ]);
});

it("keeps at least two rows and columns, and at most twenty columns", () => {
  const table = new RichTableDraft();
  for (let time = 0; time < 5; time++) {
    table.removeRow();
    table.removeColumn();
  }
  expect(table.rows).toEqual([
    ["Column 1", "Column 2"],
    ["", ""],
  ]);
  // Starting from two columns, the first 18 calls reach twenty and the other seven change nothing.
  for (let time = 0; time < 25; time++) table.addColumn();
  table.addRow();
  expect(table.rows.map((row) => row.length)).toEqual([20, 20, 20]);
  expect(table.rows[0]!.at(-1)).toBe("Column 20");
});
