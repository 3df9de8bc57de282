import type { DOMEventHandlers, EditorView } from "@codemirror/view";
import type { FileTaker } from "../attachments/files/FileTaker.ts";
import { takeFiles } from "../attachments/files/takeFiles.ts";
import type { EmojiTextEditingController } from "../text/EmojiTextEditingController.ts";
import { readFormatted, writeFormatted } from "./formattedClipboard.ts";
import { readHtml } from "./readHtml.ts";

/** Copying, pasting and dropping texts with their formatting; the private characters of emoji stay inside. */
export function clipboardHandlers(
  controller: EmojiTextEditingController,
  fileTaker: FileTaker | undefined,
): DOMEventHandlers<unknown> {
  const copy = (event: ClipboardEvent): boolean => {
    if (event.clipboardData && controller.hasSelection)
      writeFormatted(event.clipboardData, controller.selectedText());
    event.preventDefault();
    return true;
  };
  const insert = (data: DataTransfer | null): void => {
    const files = fileTaker ? takeFiles(data) : [];
    if (files.length > 0) {
      void fileTaker!.send(files);
      return;
    }
    if (!data) return;
    const composed = readFormatted(data) ?? readHtml(data.getData("text/html"), data.getData("text/plain"));
    if (composed.entities.length > 0) controller.insertComposed(composed);
    else if (composed.text !== "") controller.paste(composed.text);
  };
  return {
    copy,
    cut(event) {
      copy(event);
      if (controller.hasSelection) controller.type("");
      return true;
    },
    paste(event) {
      event.preventDefault();
      if (event.clipboardData?.types.length) insert(event.clipboardData);
      else void fileTaker?.sendClipboard();
      return true;
    },
    dragstart(event) {
      event.preventDefault();
      return true;
    },
    dragover(event) {
      if (!fileTaker || !event.dataTransfer?.types.includes("Files")) return false;
      event.preventDefault();
      return true;
    },
    drop(event, view: EditorView) {
      event.preventDefault();
      const position = view.posAtCoords({ x: event.clientX, y: event.clientY }, false);
      view.dispatch({ selection: { anchor: position } });
      insert(event.dataTransfer);
      view.focus();
      return true;
    },
  };
}
