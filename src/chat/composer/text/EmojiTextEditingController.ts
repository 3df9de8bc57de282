import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import type { ComposedText } from "../../model/records/TextEntityInput.ts";
import {
  type ComposerEntity,
  covers,
  type EntityType,
  endOf,
  entity,
  merged,
  type PlainFormat,
  without,
} from "./ComposerEntity.ts";
import { type CustomEmoji, CustomEmojiCodes } from "./CustomEmojiCodes.ts";
import { EditHistory, type EditKind } from "./EditHistory.ts";
import { fromComposed, type MarkedText, toComposed, validEntities } from "./formatted.ts";
import { findChange, moved, type TextChange } from "./TextChange.ts";
import { aroundWholeEmoji, EmojiEdges } from "./wholeEmoji.ts";

/** What a text field shows. Without a selection both ends are -1. */
interface TextEditingValue {
  readonly text: string;
  readonly start: number;
  readonly end: number;
}

type State = TextEditingValue & MarkedText;

/**
 * The text that the user writes, with its formatting, custom emoji, selection and history. It knows
 * nothing of the view that shows it. Positions count UTF-16 code units of `text`.
 */
export class EmojiTextEditingController extends ChangeNotifier {
  private state: State = { text: "", start: -1, end: -1, entities: [] };
  private changes = 0;
  private readonly codes = new CustomEmojiCodes();
  private readonly history = new EditHistory<State>();
  private composing = false;
  private changesUnderWay = 0;
  private hasNews = false;
  /** Formatting that goes on with what is typed here, until the caret or the line is another. */
  private begun: ComposerEntity | undefined;

  /** The text with one private character for each custom emoji. */
  get text(): string {
    return this.state.text;
  }

  get value(): TextEditingValue {
    return this.state;
  }

  /** A change as typing makes it: formatting moves along with its text. */
  set value({ text, start, end }: TextEditingValue) {
    const { state } = this;
    if (text === state.text) {
      if (start === state.start && end === state.end) return;
      this.begun = undefined;
      this.show({ ...state, start, end });
      return;
    }
    const change = findChange(state.text, text, start === end && start >= 0 ? start : undefined);
    const begun = this.begunAfter(change, text);
    const entities = [...moved(state.entities, change), ...(begun?.length ? [begun] : [])];
    this.edit({ text, start, end, entities }, this.composing ? "composition" : kindOf(change), begun);
  }

  /** Grows with every change of text or formatting. */
  get revision(): number {
    return this.changes;
  }

  /** An input method is at work on the text: nobody else may change it meanwhile. */
  get isComposing(): boolean {
    return this.composing;
  }

  set isComposing(isComposing: boolean) {
    if (isComposing === this.composing) return;
    this.composing = isComposing;
    this.history.endStep();
    this.notifyListeners();
  }

  /** The formatting, from the first range on. */
  get entities(): readonly ComposerEntity[] {
    return validEntities(this.state);
  }

  customEmojiAt(position: number): CustomEmoji | undefined {
    return this.codes.at(this.state.text, position);
  }

  get hasSelection(): boolean {
    const { start, end } = this.state;
    return start >= 0 && end >= 0 && start !== end;
  }

  /** Without a selection: whether what is typed next gets the formatting that a placeholder had. */
  selectionHasFormat(type: EntityType["@type"]): boolean {
    if (!this.hasSelection) return this.begun?.type["@type"] === type;
    const [start, end] = this.range;
    return covers(this.state.entities.filter(isOf(type)), start, end);
  }

  /** Puts a text in place of the selection, with the given formatting alone. */
  insertFormattedText(text: string, type?: PlainFormat): void {
    const entities = type && text !== "" ? [entity(0, text.length, { "@type": type })] : [];
    this.insert({ text, entities });
  }

  /** Puts a text there for the user to type over. What is typed has its formatting, to the end of the line. */
  insertPlaceholder(text: string, type?: PlainFormat): void {
    this.changeTogether(() => {
      this.insertFormattedText(text, type);
      const { end } = this.state;
      const start = end - text.length;
      this.begun = type && entity(start, end, { "@type": type });
      this.show({ ...this.state, start });
    });
  }

  insertCustomEmoji(id: bigint, fallback: string): void {
    this.paste(this.codes.characterFor(id, fallback, this.state.text));
  }

  /** Puts a text in place of the selection, which is taken back by itself. */
  paste(text: string): void {
    this.history.endStep();
    this.type(text);
    this.history.endStep();
  }

  /** Puts a text in place of the selection as if it were typed. */
  type(typed: string): void {
    const [start, end] = this.range;
    const text = typed.replace(/\r\n?/g, "\n");
    const caret = start + text.length;
    this.value = {
      text: this.text.slice(0, start) + text + this.text.slice(end),
      start: caret,
      end: caret,
    };
  }

  /** Puts a text with formatting of its own in place of the selection. */
  insertComposed(composed: ComposedText): void {
    this.insert(fromComposed(composed, this.codes, this.text));
  }

  /** Adds the formatting to the selection, or takes it away where all of the selection has it. */
  toggleFormat(type: PlainFormat): void {
    if (!this.hasSelection) {
      if (this.begun?.type["@type"] !== type) return;
      this.begun = undefined;
      this.notifyListeners();
      return;
    }
    const [start, end] = this.range;
    const { entities } = this.state;
    const isSame = isOf(type);
    this.format(
      covers(entities.filter(isSame), start, end)
        ? entities.flatMap((one) => (isSame(one) ? without(one, start, end) : [one]))
        : [...entities, entity(start, end, { "@type": type })],
    );
  }

  /** Makes a part of the text bold. */
  formatRange(start: number, end: number): void {
    if (start < 0 || start >= end || end > this.text.length) return;
    this.format([...this.state.entities, entity(start, end, { "@type": "textEntityTypeBold" })]);
  }

  /** The text as it is sent. */
  toFormatted(): ComposedText {
    return toComposed(this.state, this.codes);
  }

  /** The selected part as it would be sent. */
  selectedText(): ComposedText {
    const [start, end] = this.range;
    const cut = this.state.entities.flatMap((one) => {
      const from = Math.max(one.offset, start);
      const to = Math.min(endOf(one), end);
      return from < to ? [entity(from - start, to - start, one.type)] : [];
    });
    return toComposed({ text: this.text.slice(start, end), entities: cut }, this.codes);
  }

  /** Takes over another text, caret at its end. The user can take that back, if there was anything before. */
  load(composed: ComposedText): void {
    const isFirst = this.text === "" && !this.history.canUndo;
    const { text, entities } = fromComposed(composed, this.codes);
    this.edit({ text, entities, start: text.length, end: text.length }, "single");
    if (isFirst) this.history.clear();
  }

  undo(): void {
    this.showStep(this.history.undo(this.state));
  }

  redo(): void {
    this.showStep(this.history.redo(this.state));
  }

  /** What was before can't be brought back any more. */
  forgetHistory(): void {
    this.history.clear();
  }

  /** Listeners hear of everything that the work changes once, after it. */
  changeTogether(work: () => void): void {
    this.changesUnderWay += 1;
    try {
      work();
    } finally {
      this.changesUnderWay -= 1;
      if (this.changesUnderWay === 0 && this.hasNews) this.notifyListeners();
    }
  }

  override notifyListeners(): void {
    this.hasNews = this.changesUnderWay > 0;
    if (!this.hasNews) super.notifyListeners();
  }

  /** The selection without half emoji; the end of the text when there is none. */
  private get range(): [start: number, end: number] {
    const { text, start, end } = this.state;
    if (start < 0 || end < 0) return [text.length, text.length];
    const edges = new EmojiEdges(text);
    const last = edges.endAt(Math.min(Math.max(start, end), text.length));
    return [start === end ? last : edges.startAt(Math.min(start, end)), last];
  }

  private insert(inserted: MarkedText): void {
    const [start, end] = this.range;
    const { text, entities } = this.state;
    const caret = start + inserted.text.length;
    const growth = caret - end;
    const around = entities
      .flatMap((one) => without(one, start, end))
      .map((one) => (one.offset >= end ? { ...one, offset: one.offset + growth } : one));
    const own = inserted.entities.map((one) => ({ ...one, offset: one.offset + start }));
    const next = text.slice(0, start) + inserted.text + text.slice(end);
    this.edit({ text: next, entities: [...around, ...own], start: caret, end: caret }, "single");
  }

  private format(entities: readonly ComposerEntity[]): void {
    this.edit({ ...this.state, entities }, "single");
  }

  private begunAfter({ start, oldEnd, newEnd }: TextChange, text: string): ComposerEntity | undefined {
    const { begun } = this;
    if (!begun || start < begun.offset || oldEnd > endOf(begun)) return undefined;
    if (text.slice(start, newEnd).includes("\n")) return undefined;
    return entity(begun.offset, endOf(begun) + newEnd - oldEnd, begun.type);
  }

  private edit(next: State, kind: EditKind, begun?: ComposerEntity): void {
    this.begun = begun;
    this.history.record(this.state, kind);
    this.show({ ...next, entities: merged(aroundWholeEmoji(next.text, next.entities)) });
  }

  private showStep(state: State | undefined): void {
    if (!state) return;
    this.begun = undefined;
    this.show(state);
  }

  private show(state: State): void {
    if (state.text !== this.state.text || state.entities !== this.state.entities) this.changes += 1;
    this.state = state;
    this.notifyListeners();
  }
}

const kindOf = ({ start, newEnd }: TextChange): EditKind => (newEnd === start ? "deleting" : "typing");

const isOf =
  (type: EntityType["@type"]) =>
  (one: ComposerEntity): boolean =>
    one.type["@type"] === type;
