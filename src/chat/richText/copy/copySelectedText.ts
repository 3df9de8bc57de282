import { writeFormatted } from "../../composer/field/formattedClipboard.ts";
import { selectedFormats } from "./selectedFormats.ts";

/** What is selected in messages keeps its formatting when it is pasted into another one. Other programs get plain text. */
function copySelectedText(event: ClipboardEvent): void {
  const selection = getSelection();
  // Fields copy for themselves.
  const isInField = event.target instanceof Element && event.target.matches("input, textarea");
  if (event.defaultPrevented || isInField || !event.clipboardData || !selection || selection.isCollapsed)
    return;
  const text = selection.toString();
  const entities = selectedFormats(selection.getRangeAt(0), text);
  if (entities.length === 0) return;
  writeFormatted(event.clipboardData, { text, entities });
  event.preventDefault();
}

globalThis.document?.addEventListener("copy", copySelectedText);
