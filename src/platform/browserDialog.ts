import { platform } from "./Platform.ts";

/** How long the browser may take to open its dialog, and to give the keyboard back after it. */
const openingMs = 3000;
const closingMs = 500;
/** Not every desktop tells when somebody goes on from a dialog to another program. */
const longestMs = 60_000;

/** When the last dialog is no reason any more for the window to be without the keyboard. */
let last = { end: 0 };

const endIn = (ms: number) => {
  last.end = performance.now() + ms;
};
const onBlur = () => {
  if (browserDialog.isOpen) endIn(longestMs);
};
// Whoever leaves after that doesn't go to the dialog.
const onFocus = () => endIn(0);

/** A dialog that the browser opens for the program, such as the one for files. Whoever is there hasn't left. */
export const browserDialog = {
  get isOpen(): boolean {
    return performance.now() < last.end;
  },

  /** The browser is about to be asked for one. */
  open(): void {
    // It opens none without a tap.
    if (!navigator.userActivation.isActive) return;
    const dialog = { end: 0 };
    last = dialog;
    endIn(openingMs);
    window.addEventListener("blur", onBlur, { once: true });
    window.addEventListener("focus", onFocus, { once: true });
    platform()
      .channels["zelk/window"].leavesDialog()
      .then(
        (hasLeft) => {
          if (hasLeft) dialog.end = 0;
        },
        () => {},
      );
  },

  close(): void {
    if (browserDialog.isOpen) endIn(closingMs);
  },
};
