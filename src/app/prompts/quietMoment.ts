import { appOverlay } from "../../components/overlay/Overlay.ts";
import { appNavigator } from "../../navigation/Navigator.ts";

const checkMs = 500;

/** Where something is typed: fields, and mini apps, which the program can't look into. */
const typing = "input, textarea, select, [contenteditable], iframe";

/**
 * Dialogs that nobody asked for wait here until they disturb nobody: nothing else is open, and the keyboard isn't in a
 * field. `isCovered` tells what lies over the program, such as the app lock.
 */
export async function quietMoment(isCovered: () => boolean): Promise<void> {
  while (isCovered() || appOverlay.modals.length > 0 || appNavigator.canPop || isTyping())
    await new Promise((resolve) => setTimeout(resolve, checkMs));
}

const isTyping = () => document.activeElement?.matches(typing) ?? false;
