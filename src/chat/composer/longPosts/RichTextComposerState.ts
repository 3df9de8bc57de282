import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { type ComposedText, emptyText, type TextEntityInput } from "../../model/records/TextEntityInput.ts";
import { isFree, without } from "../../model/sending/composedText.ts";
import { RichTableDraft } from "./RichTableDraft.ts";
import { RichTextBlock } from "./RichTextBlock.ts";

/** Between two parts of a post. */
const gap = "\n\n";

/** Between two gaps, or at an end of the post. */
const barredLines = /(?<=^|\n\n)\|.*(?:\n\|.*)+(?=\n\n|$)/g;

/** A long post that is being written: running text, and tables between. */
export class RichTextComposerState extends ChangeNotifier {
  private content: readonly (RichTextBlock | RichTableDraft)[];
  private active: RichTextBlock;

  constructor(text: ComposedText) {
    super();
    const content: (RichTextBlock | RichTableDraft)[] = [];
    let rest = text;
    for (const { 0: lines, index } of text.text.matchAll(barredLines)) {
      const start = index - (text.text.length - rest.text.length);
      const end = start + lines.length;
      const table = isFree(start, end, rest.entities) ? RichTableDraft.of(lines) : undefined;
      if (!table) continue;
      const before = without(rest, Math.max(0, start - gap.length), rest.text.length);
      content.push(this.createText(before), this.watched(table));
      rest = without(rest, 0, end + gap.length);
    }
    this.active = this.createText(rest);
    this.content = [...content, this.active];
  }

  /** At least one of them is text. */
  get blocks(): readonly (RichTextBlock | RichTableDraft)[] {
    return this.content;
  }

  /** The text that the tools work on. */
  get activeBlock(): RichTextBlock {
    return this.active;
  }

  set activeBlock(block: RichTextBlock) {
    if (block === this.active) return;
    this.active = block;
    this.notifyListeners();
  }

  get hasAnyText(): boolean {
    return this.content.some((block) => block instanceof RichTextBlock && !block.isBlank);
  }

  /** Divides the text at the selection, which it takes the place of. */
  insertTable(): void {
    const before = this.active;
    const table = this.watched(new RichTableDraft());
    const after = this.createText(before.cutRest());
    this.content = this.content.flatMap((block) => (block === before ? [block, table, after] : [block]));
    this.active = after;
    this.notifyListeners();
  }

  removeTable(table: RichTableDraft): void {
    this.content = this.content.filter((block) => block !== table);
    this.notifyListeners();
  }

  /** Everything as one text, with an empty line between its parts. */
  toFormatted(): ComposedText {
    let text = "";
    const entities: TextEntityInput[] = [];
    for (const block of this.content) {
      const part =
        block instanceof RichTextBlock
          ? block.controller.toFormatted()
          : { ...emptyText, text: block.toMarkdown() };
      if (part.text.trim() === "") continue;
      if (text !== "") text += gap;
      for (const entity of part.entities)
        entities.push({ ...entity, offset: text.length + (entity.offset ?? 0) });
      text += part.text;
    }
    return { text, entities };
  }

  private watched(table: RichTableDraft): RichTableDraft {
    table.addListener(() => this.notifyListeners());
    return table;
  }

  private createText(text: ComposedText): RichTextBlock {
    const block = new RichTextBlock(text);
    block.controller.addListener(() => this.notifyListeners());
    return block;
  }
}
