/*
 * Holds the cells of one table while it is edited and turns them into padded Markdown lines and
 * back. Each edit builds new arrays, and a single private method stores them and tells the
 * listeners. Rows and columns are added and removed at the end only, within the limits below. What
 * is written has to be readable again, as a kept post finds its tables by comparing their lines
 * with what would be written here.
 */
import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { AppStrings } from "../../../l10n/AppStrings.ts";
import { withMarkdownTables } from "../../../records/parse/text/withMarkdownTables.ts";

const fewestRows = 2;
const fewestColumns = 2;
const mostColumns = 20;
const narrowest = 3;

/** A table that is being written. It is sent as lines of text, which messages show as a table again. */
export class RichTableDraft extends ChangeNotifier {
  private static nextKey = 1;

  /**
   * The word in front keeps it apart from the keys of text blocks, which are counted from 1 as
   * well and stand in the same list.
   */
  readonly key = `table ${RichTableDraft.nextKey++}`;

  constructor(private cells: readonly (readonly string[])[] = [headers(3), ["", "", ""], ["", "", ""]]) {
    super();
  }

  /** The table that these lines were made of; undefined when they weren't made of one. */
  static of(markdown: string): RichTableDraft | undefined {
    const { text, entities } = withMarkdownTables({ text: markdown, entities: [] });
    const rows = entities[0]?.rows?.map((row) => row.map(({ start, end }) => text.slice(start, end)));
    const table = rows && new RichTableDraft(rows);
    // Accepts just what would be written the same again. A separator such as |---|:-:| fails,
    // since only dashes between spaces are written, and so does a table with other text around it.
    return table?.toMarkdown() === markdown ? table : undefined;
  }

  /** The first one is the header. */
  get rows(): readonly (readonly string[])[] {
    return this.cells;
  }

  get columnCount(): number {
    return this.cells[0]!.length;
  }

  get canRemoveRow(): boolean {
    return this.cells.length > fewestRows;
  }

  get canAddColumn(): boolean {
    return this.columnCount < mostColumns;
  }

  get canRemoveColumn(): boolean {
    return this.columnCount > fewestColumns;
  }

  write(row: number, column: number, text: string): void {
    this.change(this.cells.with(row, this.cells[row]!.with(column, text)));
  }

  addRow(): void {
    this.change([...this.cells, this.cells[0]!.map(() => "")]);
  }

  removeRow(): void {
    if (this.canRemoveRow) this.change(this.cells.slice(0, -1));
  }

  addColumn(): void {
    if (!this.canAddColumn) return;
    // Only the new column gets a name: a fourth one becomes "Column 4" in English, and headers
    // that the user wrote stay.
    const header = headers(this.columnCount + 1).at(-1)!;
    this.change(this.cells.map((row, index) => [...row, index === 0 ? header : ""]));
  }

  removeColumn(): void {
    if (this.canRemoveColumn) this.change(this.cells.map((row) => row.slice(0, -1)));
  }

  toMarkdown(): string {
    const [header = [], ...rows] = this.cells.map((row) => row.map(escaped));
    // Measured after escaping, so that padding fits what is sent: a|b counts as 4, with its
    // backslash.
    const widths = header.map((cell, column) =>
      Math.max(narrowest, cell.length, ...rows.map((row) => row[column]!.length)),
    );
    const separator = widths.map((width) => "-".repeat(width));
    return [header, separator, ...rows]
      .map((row) => `|${row.map((cell, column) => ` ${cell.padEnd(widths[column]!)} `).join("|")}|`)
      .join("\n");
  }

  private change(cells: readonly (readonly string[])[]): void {
    this.cells = cells;
    this.notifyListeners();
  }
}

const headers = (count: number) =>
  Array.from({ length: count }, (_, index) =>
    AppStrings.t("richTextComposerColumn", { value1: String(index + 1) }),
  );

const escaped = (cell: string) =>
  cell
    .replace(/[\r\n]/g, " ")
    .replaceAll("|", "\\|")
    .trim();
