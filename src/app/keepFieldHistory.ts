import { commandKey } from "../base/commandKey.ts";
import { EditHistory } from "../chat/composer/text/EditHistory.ts";
import { findChange } from "../chat/composer/text/TextChange.ts";

type TextField = HTMLInputElement | HTMLTextAreaElement;

interface FieldState {
  readonly text: string;
  readonly start: number;
  readonly end: number;
}

interface Edits {
  readonly history: EditHistory<FieldState>;
  /** What the last one left. */
  text: string;
}

const ways: { readonly [inputType: string]: "undo" | "redo" } = { historyUndo: "undo", historyRedo: "redo" };

/**
 * The browser has one list of what can be taken back, for the whole page: it would go on in fields that nobody looks at. And
 * it forgets a field that leaves the document, as all do under the lock. So each field's own history is remembered here.
 */
export function keepFieldHistory(): void {
  const edits = new WeakMap<TextField, Edits>();
  const historyOf = (field: TextField) => {
    const known = edits.get(field);
    if (known?.text === field.value) return known.history;
    // The program has put another text there, such as none after sending: the one before can't be sent again.
    const history = new EditHistory<FieldState>();
    edits.set(field, { history, text: field.value });
    return history;
  };
  let isStepping = false;
  const step = (field: TextField, way: "undo" | "redo") => {
    const current = stateOf(field);
    const next = historyOf(field)[way](current);
    if (!next) return;
    const { start, oldEnd, newEnd } = findChange(current.text, next.text);
    field.setSelectionRange(start, oldEnd);
    isStepping = true;
    // As if it was typed: the field's view hears of it, and the place is scrolled into sight.
    document.execCommand("insertText", false, next.text.slice(start, newEnd));
    isStepping = false;
    field.setSelectionRange(next.start, next.end);
  };

  window.addEventListener("beforeinput", tellFocused, true);
  window.addEventListener("compositionstart", ({ target }) => {
    if (isTextField(target)) historyOf(target).endStep();
  });
  window.addEventListener("beforeinput", (event) => {
    const { target, inputType } = event;
    if (isStepping || event.defaultPrevented || !isTextField(target)) return;
    const way = ways[inputType];
    if (!way) return historyOf(target).record(stateOf(target), kindOf(inputType));
    // From the browser's menu.
    event.preventDefault();
    step(target, way);
  });
  window.addEventListener("input", ({ target }) => {
    const known = isTextField(target) && edits.get(target);
    if (known) known.text = target.value;
  });
  window.addEventListener("keydown", (event) => {
    const { target, shiftKey } = event;
    const key = commandKey(event);
    const isCommand = (event.ctrlKey || event.metaKey) && !event.altKey;
    if (!isCommand || event.defaultPrevented || !isTextField(target)) return;
    if (key !== "z" && key !== "y") return;
    event.preventDefault();
    step(target, key === "y" || shiftKey ? "redo" : "undo");
  });
}

/** The browser tells the field where its list goes on, whoever has the keyboard. */
function tellFocused(event: InputEvent): void {
  const { activeElement } = document;
  if (!event.inputType.startsWith("history") || event.target === activeElement) return;
  event.preventDefault();
  event.stopPropagation();
  activeElement?.dispatchEvent(new InputEvent(event.type, event));
}

const isTextField = (target: EventTarget | null): target is TextField =>
  (target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement) &&
  // Others, such as sliders, have none.
  target.selectionStart !== null &&
  !target.readOnly;

const stateOf = ({ value, selectionStart, selectionEnd }: TextField): FieldState => ({
  text: value,
  start: selectionStart!,
  end: selectionEnd!,
});

function kindOf(inputType: string) {
  if (inputType === "insertText") return "typing";
  if (inputType === "insertCompositionText") return "composition";
  return inputType.startsWith("deleteContent") ? "deleting" : "single";
}
