import { seenText } from "../../base/seenText.ts";

/** What comes from other programs brings nothing invisible into a field: it would be no longer found, or refused. */
function pasteSeenText(event: ClipboardEvent): void {
  const { target, clipboardData, defaultPrevented } = event;
  const isField = target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;
  const text = clipboardData?.getData("text/plain") ?? "";
  const seen = seenText(text);
  if (defaultPrevented || !isField || seen === text) return;
  event.preventDefault();
  if (!seen) return;
  // So it can be taken back: the browser announces only what it inserts itself.
  target.dispatchEvent(new InputEvent("beforeinput", { inputType: "insertFromPaste", bubbles: true }));
  document.execCommand("insertText", false, seen);
}

globalThis.document?.addEventListener("paste", pasteSeenText);
