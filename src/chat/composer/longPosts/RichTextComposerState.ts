import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { type ComposedText, emptyText, type TextEntityInput } from "../../model/records/TextEntityInput.ts";
import { RichTableDraft } from "./RichTableDraft.ts";
import { RichTextBlock } from "./RichTextBlock.ts";

/** A long post that is being written: running text, and tables between. */
export class RichTextComposerState extends ChangeNotifier {
  private content: readonly (RichTextBlock | RichTableDraft)[];
  private active: RichTextBlock;

  constructor(text: ComposedText) {
    super();
    this.active = this.createText(text);
    this.content = [this.active];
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
    const table = new RichTableDraft();
    table.addListener(() => this.notifyListeners());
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
      if (text !== "") text += "\n\n";
      for (const entity of part.entities)
        entities.push({ ...entity, offset: text.length + (entity.offset ?? 0) });
      text += part.text;
    }
    return { text, entities };
  }

  private createText(text: ComposedText): RichTextBlock {
    const block = new RichTextBlock(text);
    block.controller.addListener(() => this.notifyListeners());
    return block;
  }
}
