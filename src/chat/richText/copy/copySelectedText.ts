import { writeFormatted } from "../../composer/field/formattedClipboard.ts";
import { placeFormats } from "../../composer/field/placeFormats.ts";
import { selectedText } from "./selectedText.ts";

/**
 * What is selected in messages keeps its formatting when it is pasted or dropped into another one. Other programs get plain
 * text, without the colours of this one.
 */
function copySelectedText(event: ClipboardEvent | DragEvent): void {
  const data = event instanceof DragEvent ? event.dataTransfer : event.clipboardData;
  const selection = getSelection();
  const { target } = event;
  // Fields copy for themselves.
  const isInField = target instanceof Element && target.matches("input, textarea");
  if (event.defaultPrevented || isInField || !data || !selection || selection.isCollapsed) return;
  const { text, pieces } = selectedText(selection.getRangeAt(0));
  if (text !== "") {
    data.clearData();
    writeFormatted(data, { text, entities: placeFormats(text, pieces) });
  }
  if (event.type === "copy") event.preventDefault();
}

function dragSelectedText(event: DragEvent): void {
  if (event.target instanceof Text) copySelectedText(event);
}

globalThis.document?.addEventListener("copy", copySelectedText);
globalThis.document?.addEventListener("dragstart", dragSelectedText);
