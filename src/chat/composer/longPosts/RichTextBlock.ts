import type { ComposedText } from "../../model/records/TextEntityInput.ts";
import type { ComposerEditor } from "../field/ComposerEditor.ts";
import type { PlainFormat } from "../text/ComposerEntity.ts";
import { EmojiTextEditingController } from "../text/EmojiTextEditingController.ts";

const exampleAddress = "https://example.com";

/** Running text of a long post. What the tools do begins at the selection, or else at the text's end. */
export class RichTextBlock {
  private static nextKey = 1;

  readonly key = `text ${RichTextBlock.nextKey++}`;
  readonly controller = new EmojiTextEditingController();
  /** The field on screen. */
  editor: ComposerEditor | null = null;

  constructor(text: ComposedText) {
    this.controller.load(text);
    this.controller.forgetHistory();
  }

  get isBlank(): boolean {
    return this.controller.text.trim() === "";
  }

  /** Without a selection the placeholder is there to be typed over. */
  toggleFormat(type: PlainFormat, placeholder: string): void {
    const { controller } = this;
    if (controller.hasSelection || controller.selectionHasFormat(type)) controller.toggleFormat(type);
    else controller.insertPlaceholder(placeholder, type);
  }

  insertLink(): void {
    this.controller.insertPlaceholder(exampleAddress);
  }

  /** Makes the selection a block of code, or begins one. */
  insertCode(): void {
    if (this.controller.hasSelection) this.controller.toggleFormat("textEntityTypePre");
    else this.controller.insertFormattedText("\ncode\n", "textEntityTypePre");
  }

  makeHeading(placeholder: string): void {
    const { controller } = this;
    const [start, end] = controller.hasSelection ? this.selection : this.selectedLines;
    if (start < end) controller.formatRange(start, end);
    else controller.insertPlaceholder(placeholder, "textEntityTypeBold");
  }

  /** Puts a marker before each selected line. */
  makeList(markerOf: (index: number) => string): void {
    const { controller } = this;
    const [start, end] = this.selectedLines;
    const lines = controller.text.slice(start, end).split("\n");
    controller.changeTogether(() => {
      let lineEnd = end;
      let caret = end;
      // From the last line on: so the places of the others still hold. Formatting moves along with each.
      for (const [index, line] of [...lines.entries()].reverse()) {
        const lineStart = lineEnd - line.length;
        const textStart = lineEnd - line.trimStart().length;
        const marker = markerOf(index);
        this.replace(lineStart, textStart, marker);
        caret += marker.length - (textStart - lineStart);
        lineEnd = lineStart - 1;
      }
      controller.value = { text: controller.text, start: caret, end: caret };
    });
  }

  /** Takes what follows the selection out of the text, and the selection too. */
  cutRest(): ComposedText {
    const { controller } = this;
    const [start, end] = this.selection;
    const { text } = controller;
    let rest: ComposedText | undefined;
    controller.changeTogether(() => {
      controller.value = { text, start: end, end: text.length };
      rest = controller.selectedText();
      controller.value = { text: text.slice(0, start), start, end: start };
    });
    // Else a step back would bring here what stands elsewhere by now.
    controller.forgetHistory();
    return rest!;
  }

  private replace(start: number, end: number, by: string): void {
    const { text } = this.controller;
    const caret = start + by.length;
    this.controller.value = { text: text.slice(0, start) + by + text.slice(end), start: caret, end: caret };
  }

  private get selection(): readonly [start: number, end: number] {
    const { text, start, end } = this.controller.value;
    if (start < 0 || end < 0) return [text.length, text.length];
    return [Math.min(start, end), Math.max(start, end)];
  }

  /** From the start of the first selected line to the end of the last. */
  private get selectedLines(): readonly [start: number, end: number] {
    const { text } = this.controller;
    const [start, end] = this.selection;
    const lineEnd = text.indexOf("\n", end);
    return [text.slice(0, start).lastIndexOf("\n") + 1, lineEnd < 0 ? text.length : lineEnd];
  }
}
