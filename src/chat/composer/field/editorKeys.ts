import { EditorSelection, type SelectionRange } from "@codemirror/state";
import { Direction, type EditorView, type KeyBinding } from "@codemirror/view";
import type { EmojiTextEditingController } from "../text/EmojiTextEditingController.ts";

/** Where the moving end of the selection goes. */
type Move = (view: EditorView, from: SelectionRange) => SelectionRange;

const character =
  (isRight: boolean): Move =>
  (view, from) =>
    view.moveByChar(from, isRight === isLeftToRight(view, from));
const group =
  (isRight: boolean): Move =>
  (view, from) =>
    view.moveByGroup(from, isRight === isLeftToRight(view, from));
const line =
  (isDown: boolean): Move =>
  (view, from) => {
    const moved = view.moveVertically(from, isDown);
    // From the first or last line the caret goes to its very end.
    return moved.head === from.head ? view.moveToLineBoundary(from, isDown) : moved;
  };
const lineEdge =
  (isEnd: boolean): Move =>
  (view, from) =>
    view.moveToLineBoundary(from, isEnd);
const textEdge =
  (isEnd: boolean): Move =>
  (view) =>
    EditorSelection.cursor(isEnd ? view.state.doc.length : 0);

function isLeftToRight(view: EditorView, at: SelectionRange): boolean {
  return view.textDirectionAt(at.head) === Direction.LTR;
}

/** An arrow without Shift leaves a selection at the side that it points to. */
function select(view: EditorView, move: Move, extend: boolean, leavesAt?: "left" | "right"): boolean {
  const { main } = view.state.selection;
  let next: SelectionRange;
  if (extend) {
    const moved = move(view, main);
    next = EditorSelection.range(main.anchor, moved.head, moved.goalColumn);
  } else if (leavesAt && !main.empty) {
    const isStart = (leavesAt === "left") === isLeftToRight(view, main);
    next = EditorSelection.cursor(isStart ? main.from : main.to);
  } else next = move(view, main);
  view.dispatch({ selection: EditorSelection.create([next]), scrollIntoView: true, userEvent: "select" });
  return true;
}

function remove(view: EditorView, isForward: boolean, step: "character" | "group" | "line"): boolean {
  let { from, to, empty, head } = view.state.selection.main;
  if (empty) {
    const start = EditorSelection.cursor(head);
    const moves = {
      character: () => view.moveByChar(start, isForward),
      group: () => view.moveByGroup(start, isForward),
      line: () => view.moveToLineBoundary(start, isForward),
    };
    const end = moves[step]().head;
    from = Math.min(head, end);
    to = Math.max(head, end);
  }
  if (from < to) view.dispatch({ changes: { from, to }, scrollIntoView: true, userEvent: "delete" });
  return true;
}

function moving(keys: Pick<KeyBinding, "key" | "mac">, move: Move, leavesAt?: "left" | "right"): KeyBinding {
  return {
    ...keys,
    run: (view) => select(view, move, false, leavesAt),
    shift: (view) => select(view, move, true),
    preventDefault: true,
  };
}

/** What the browser does wrongly in a text with whole emoji, or where only a part of a long text is drawn. */
export function editorKeys(controller: EmojiTextEditingController): KeyBinding[] {
  const undo = () => {
    if (!controller.isComposing) controller.undo();
    return true;
  };
  const redo = () => {
    if (!controller.isComposing) controller.redo();
    return true;
  };
  return [
    moving({ key: "ArrowLeft" }, character(false), "left"),
    moving({ key: "ArrowRight" }, character(true), "right"),
    moving({ key: "Ctrl-ArrowLeft", mac: "Alt-ArrowLeft" }, group(false)),
    moving({ key: "Ctrl-ArrowRight", mac: "Alt-ArrowRight" }, group(true)),
    moving({ key: "ArrowUp" }, line(false)),
    moving({ key: "ArrowDown" }, line(true)),
    moving({ key: "Home", mac: "Cmd-ArrowLeft" }, lineEdge(false)),
    moving({ key: "End", mac: "Cmd-ArrowRight" }, lineEdge(true)),
    moving({ key: "Ctrl-Home", mac: "Cmd-ArrowUp" }, textEdge(false)),
    moving({ key: "Ctrl-End", mac: "Cmd-ArrowDown" }, textEdge(true)),
    { key: "Backspace", run: (view) => remove(view, false, "character") },
    { key: "Shift-Backspace", run: (view) => remove(view, false, "character") },
    { key: "Delete", run: (view) => remove(view, true, "character") },
    { key: "Ctrl-Backspace", mac: "Alt-Backspace", run: (view) => remove(view, false, "group") },
    { key: "Ctrl-Delete", mac: "Alt-Delete", run: (view) => remove(view, true, "group") },
    { mac: "Cmd-Backspace", run: (view) => remove(view, false, "line") },
    {
      key: "Mod-a",
      run(view) {
        view.dispatch({ selection: { anchor: 0, head: view.state.doc.length }, userEvent: "select" });
        return true;
      },
    },
    { key: "Mod-z", run: undo, shift: redo, preventDefault: true },
    { key: "Mod-y", run: redo, preventDefault: true },
  ];
}
