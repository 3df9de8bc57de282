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
  /** Somebody wrote there while the lock was on. Until then the browser takes back, and does so in its own steps. */
  isOurs: boolean;
}

const ways: { readonly [inputType: string]: "undo" | "redo" } = { historyUndo: "undo", historyRedo: "redo" };

/**
 * The browser forgets what can be taken back in a field once that has left the document, as all fields do under the lock.
 * So it is remembered here, also before the lock is switched on.
 */
export function keepFieldHistory(lock: { readonly enabled: boolean }): void {
  const edits = new WeakMap<TextField, Edits>();
  const editsIn = (field: TextField) => {
    let known = edits.get(field);
    // The program has put another text there, such as none after sending: the one before can't be sent again.
    if (known?.text !== field.value) known = { history: new EditHistory(), text: field.value, isOurs: false };
    known.isOurs ||= lock.enabled;
    edits.set(field, known);
    return known;
  };
  let isStepping = false;
  const step = (field: TextField, way: "undo" | "redo") => {
    const current = stateOf(field);
    const next = editsIn(field).history[way](current);
    if (!next) return;
    const { start, oldEnd, newEnd } = findChange(current.text, next.text);
    field.setSelectionRange(start, oldEnd);
    isStepping = true;
    // As if it was typed: the field's view hears of it, and the place is scrolled into sight.
    document.execCommand("insertText", false, next.text.slice(start, newEnd));
    isStepping = false;
    field.setSelectionRange(next.start, next.end);
  };

  window.addEventListener("compositionstart", ({ target }) => {
    if (isTextField(target)) editsIn(target).history.endStep();
  });
  window.addEventListener("beforeinput", (event) => {
    const { target, inputType } = event;
    if (isStepping || event.defaultPrevented || !isTextField(target)) return;
    const { history, isOurs } = editsIn(target);
    const way = ways[inputType];
    if (!way) return history.record(stateOf(target), kindOf(inputType));
    if (!isOurs) return;
    // From the browser's menu.
    event.preventDefault();
    step(target, way);
  });
  window.addEventListener("input", (event) => {
    const { target } = event;
    const known = isTextField(target) && edits.get(target);
    // What the browser has taken back isn't known here: with the next edit all begins anew.
    if (known && !ways[(event as InputEvent).inputType]) known.text = target.value;
  });
  window.addEventListener("keydown", (event) => {
    const { target, shiftKey } = event;
    const key = commandKey(event);
    const isCommand = (event.ctrlKey || event.metaKey) && !event.altKey;
    if (!isCommand || event.defaultPrevented || !isTextField(target)) return;
    if ((key !== "z" && key !== "y") || !editsIn(target).isOurs) return;
    event.preventDefault();
    step(target, key === "y" || shiftKey ? "redo" : "undo");
  });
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
