import { Annotation, EditorState, type Extension, type Transaction } from "@codemirror/state";
import { EditorView, keymap } from "@codemirror/view";
import { type Disposable, DisposableStore } from "../../../base/Disposable.ts";
import type { FileTaker } from "../attachments/files/FileTaker.ts";
import type { EmojiTextEditingController } from "../text/EmojiTextEditingController.ts";
import { findChange } from "../text/TextChange.ts";
import { clipboardHandlers } from "./clipboardHandlers.ts";
import { editorKeys } from "./editorKeys.ts";
import { FormattingLayer } from "./FormattingLayer.ts";
import type { InlineEmoji } from "./InlineEmoji.ts";

interface ComposerEditorOptions {
  readonly controller: EmojiTextEditingController;
  readonly emoji: InlineEmoji;
  /** What Enter without Shift or another modifier does at present; undefined when it begins a line. */
  readonly submit: () => (() => void) | undefined;
  readonly onFocus: () => void;
  /** Without it only text can be pasted. */
  readonly fileTaker?: FileTaker;
}

const isFromProgram = Annotation.define<true>();
const compositionCheckMs = 40;

/**
 * Shows a controller's text and hands it what the user does. The controller owns the text, the editor's
 * document mirrors it.
 */
export class ComposerEditor implements Disposable {
  readonly view: EditorView;
  private readonly controller: EmojiTextEditingController;
  private readonly connections = new DisposableStore();
  private shownRevision = -1;
  private compositionCheck: ReturnType<typeof setInterval> | undefined;

  constructor(parent: HTMLElement, options: ComposerEditorOptions) {
    const { controller, emoji, submit, onFocus, fileTaker } = options;
    this.controller = controller;
    const layer = new FormattingLayer(controller, emoji);
    this.view = new EditorView({
      parent,
      state: EditorState.create({
        doc: controller.text,
        selection: selectionOf(controller),
        extensions: [
          keymap.of(editorKeys(controller)),
          EditorView.domEventHandlers({
            ...clipboardHandlers(controller, fileTaker),
            beforeinput: editCommands(controller),
          }),
          EditorView.domEventObservers({
            compositionstart: () => this.followComposition(),
            focus: onFocus,
          }),
          layer.extension,
          textBehaviour,
          EditorView.contentAttributes.of(() => ({ enterkeyhint: submit() ? "send" : "enter" })),
        ],
      }),
      dispatchTransactions: (transactions, view) => this.take(transactions, view),
    });
    this.shownRevision = controller.revision;
    this.connections.add(controller.addListener(() => this.showChanges()));
    // Before the editor, which on some systems tells the key later and without Shift.
    const onKey = (event: KeyboardEvent) => this.takeEnter(event, submit());
    parent.addEventListener("keydown", onKey, true);
    this.connections.addCallback(() => parent.removeEventListener("keydown", onKey, true));
  }

  get hasFocus(): boolean {
    return this.view.hasFocus;
  }

  focus(): void {
    this.view.focus();
  }

  /** Lets an input method hand over what it holds; until then nobody else may change the text. */
  async finishComposition(): Promise<void> {
    if (!this.view.compositionStarted) return this.endComposition();
    const { controller, view } = this;
    const isOver = new Promise<void>((resolve) => {
      const subscription = controller.addListener(() => {
        if (controller.isComposing) return;
        subscription.dispose();
        resolve();
      });
    });
    this.followComposition();
    view.contentDOM.blur();
    view.focus();
    await isOver;
  }

  dispose(): void {
    this.endComposition();
    this.connections.dispose();
    this.view.destroy();
  }

  private takeEnter(event: KeyboardEvent, onSubmit?: () => void): void {
    if (event.key !== "Enter") return;
    event.preventDefault();
    event.stopPropagation();
    const { view } = this;
    if (!onSubmit || event.shiftKey || event.ctrlKey || event.altKey || event.metaKey)
      view.dispatch(view.state.replaceSelection("\n"), { scrollIntoView: true, userEvent: "input" });
    // A key that is held down means one message.
    else if (!event.repeat) onSubmit();
  }

  /** The user's changes go to the controller first: what the view draws is read from there. */
  private take(transactions: readonly Transaction[], view: EditorView): void {
    const last = transactions.at(-1);
    const isUsers = transactions.some(
      (one) => (one.docChanged || one.selection) && !one.annotation(isFromProgram),
    );
    if (!last || !isUsers) {
      view.update(transactions);
      return;
    }
    if (view.compositionStarted) this.followComposition();
    const { controller } = this;
    controller.changeTogether(() => {
      const { doc, selection } = last.state;
      const text = transactions.some((one) => one.docChanged) ? doc.toString() : controller.text;
      controller.value = { text, start: selection.main.from, end: selection.main.to };
      this.shownRevision = controller.revision;
      view.update(transactions);
    });
  }

  private showChanges(): void {
    const { controller, view } = this;
    if (controller.revision === this.shownRevision) return;
    this.shownRevision = controller.revision;
    const { text } = controller;
    const before = view.state.doc.toString();
    const change = findChange(before, text);
    view.dispatch({
      changes:
        before === text
          ? undefined
          : { from: change.start, to: change.oldEnd, insert: text.slice(change.start, change.newEnd) },
      selection: selectionOf(controller),
      scrollIntoView: true,
      annotations: isFromProgram.of(true),
    });
  }

  /** Input methods tell the end of a composition in different ways, and hand over its text a little later. */
  private followComposition(): void {
    this.controller.isComposing = true;
    this.compositionCheck ??= setInterval(() => {
      if (!this.view.compositionStarted) this.endComposition();
    }, compositionCheckMs);
  }

  private endComposition(): void {
    clearInterval(this.compositionCheck);
    this.compositionCheck = undefined;
    this.controller.isComposing = false;
  }
}

/** Without a selection the user writes on at the end. */
function selectionOf({ value: { text, start, end } }: EmojiTextEditingController) {
  return start < 0 ? { anchor: text.length } : { anchor: start, head: end };
}

const textBehaviour: Extension = [
  EditorView.lineWrapping,
  EditorView.perLineTextDirection.of(true),
  EditorView.contentAttributes.of({
    dir: "auto",
    spellcheck: "true",
    autocorrect: "on",
    autocapitalize: "sentences",
  }),
];

/** The browser's own commands, from its menus and from keyboards on the screen. */
const editCommands = (controller: EmojiTextEditingController) => (event: InputEvent) => {
  const { inputType } = event;
  if (inputType === "historyUndo") controller.undo();
  else if (inputType === "historyRedo") controller.redo();
  else return false;
  return true;
};
