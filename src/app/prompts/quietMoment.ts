import { appOverlay } from "../../components/overlay/Overlay.ts";
import { appNavigator } from "../../navigation/Navigator.ts";
import { pageWork } from "../../platform/pageWork.ts";

const checkMs = 500;
/** Beside the list of chats the keyboard is nearly always in a field: who hasn't typed for so long only reads. */
const pauseMs = 20_000;

/**
 * Dialogs that nobody asked for wait here until they disturb nobody: nothing else is open, nobody types or speaks. `isCovered`
 * tells what lies over the program, such as the app lock.
 */
export async function quietMoment(isCovered: () => boolean): Promise<void> {
  const listening = new AbortController();
  let lastKey = performance.now();
  const onKey = () => {
    lastKey = performance.now();
  };
  window.addEventListener("keydown", onKey, { capture: true, signal: listening.signal });
  const isTyping = () => {
    const focused = document.activeElement;
    // What is typed in a mini app can't be seen from here.
    if (focused?.matches("iframe")) return true;
    const isInField = focused?.matches("input, textarea, select, [contenteditable]") ?? false;
    return isInField && performance.now() - lastKey < pauseMs;
  };
  const isAtWork = () => isTyping() || pageWork.isUnderWay;
  while (isCovered() || appOverlay.modals.length > 0 || appNavigator.canPop || isAtWork())
    await new Promise((resolve) => setTimeout(resolve, checkMs));
  listening.abort();
}
