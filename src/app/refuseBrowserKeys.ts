import { commandKey } from "../base/commandKey.ts";

/** Open, bookmark, history, downloads, new window, save, new tab. */
const refused = /^[odhjnst]$/;
/** Asks whether arrow keys are to move a cursor through the page. Here they have their own ways, and the question would lock. */
const cursorKey = "F7";

/** There it marks the text. Elsewhere it would mark every label of the program. */
const textFields = "input:not([type=checkbox], [type=radio], [type=range]), textarea, [contenteditable=true]";

/**
 * The window shows this program only. Its browser's other windows have no lock, and one could give them an extension that
 * reads along here; a saved page would hold what mustn't leave its chat.
 */
export function refuseBrowserKeys(): void {
  // On a Mac, Control edits text.
  const command = navigator.platform.startsWith("Mac") ? "metaKey" : "ctrlKey";
  const onKeyDown = (event: KeyboardEvent) => {
    const key = commandKey(event);
    const isCommand = event[command] && !event.altKey;
    const marksAll = key === "a" && !(event.target as Element).closest(textFields);
    if ((isCommand && (marksAll || refused.test(key))) || key === cursorKey) event.preventDefault();
  };
  // Nobody else hears of keys that are pressed while an input method is at work.
  window.addEventListener("keydown", onKeyDown, true);
}
