import { type Extension, type Range, RangeSet, type RangeValue } from "@codemirror/state";
import { Decoration, type DecorationSet, EditorView } from "@codemirror/view";
import { endOf } from "../text/ComposerEntity.ts";
import type { EmojiTextEditingController } from "../text/EmojiTextEditingController.ts";
import { EmojiEdges } from "../text/wholeEmoji.ts";
import styles from "./ComposerField.module.css";
import type { InlineEmoji } from "./InlineEmoji.ts";

const marks: Readonly<Record<string, Decoration>> = Object.fromEntries(
  Object.entries({
    textEntityTypeBold: styles.bold,
    textEntityTypeItalic: styles.italic,
    textEntityTypeUnderline: styles.underline,
    textEntityTypeStrikethrough: styles.strikethrough,
    textEntityTypeCode: styles.code,
    textEntityTypePre: styles.code,
    textEntityTypePreCode: styles.code,
    textEntityTypeSpoiler: styles.spoiler,
    textEntityTypeBlockQuote: styles.quote,
    textEntityTypeMentionName: styles.mention,
    textEntityTypeDateTime: styles.mention,
  }).map(([type, name]) => [type, Decoration.mark({ class: name })]),
);

/** The caret must not stop inside. */
const whole = Decoration.mark({});
/** Each line goes the way of its own text. */
const line = Decoration.line({ attributes: { dir: "auto" } });

/** Draws the controller's formatting and custom emoji in the editor. */
export class FormattingLayer {
  private revision = -1;
  private decorations: DecorationSet = Decoration.none;
  private atoms: RangeSet<RangeValue> = RangeSet.empty;

  constructor(
    private readonly controller: EmojiTextEditingController,
    private readonly emoji: InlineEmoji,
  ) {}

  get extension(): Extension {
    return [
      EditorView.decorations.of(() => this.update().decorations),
      EditorView.atomicRanges.of(() => this.update().atoms),
    ];
  }

  private update(): this {
    const { controller } = this;
    if (controller.revision === this.revision) return this;
    this.revision = controller.revision;
    const { text } = controller;
    const emoji: Range<Decoration>[] = [];
    for (let at = 0; at < text.length; at++) {
      const found = controller.customEmojiAt(at);
      if (found) emoji.push(Decoration.replace({ widget: this.emoji.widget(found) }).range(at, at + 1));
    }
    const formatting = controller.entities.flatMap((one) => {
      const mark = marks[one.type["@type"]];
      return mark ? [mark.range(one.offset, endOf(one))] : [];
    });
    const lines = [line.range(0)];
    for (let end = text.indexOf("\n"); end >= 0; end = text.indexOf("\n", end + 1))
      lines.push(line.range(end + 1));
    this.decorations = Decoration.set([...lines, ...emoji, ...formatting], true);
    const atoms: Range<RangeValue>[] = [...emoji];
    for (const { start, end } of new EmojiEdges(text).longEmoji()) atoms.push(whole.range(start, end));
    this.atoms = RangeSet.of(atoms, true);
    return this;
  }
}
