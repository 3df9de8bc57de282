import { platform } from "./Platform.ts";

/** How long the browser may take to open its dialog, and to give the keyboard back after it. */
const openingMs = 3000;
const closingMs = 500;
/** How long somebody may stay there, and how long where nobody would notice that they go on to another program. */
const longestMs = 300_000;
const unwatchedMs = 60_000;

interface Dialog {
  /** When it is no reason any more for the window to be without the keyboard. */
  end: number;
  patienceMs: number;
}

let last: Dialog = { end: 0, patienceMs: 0 };

const endIn = (ms: number) => {
  last.end = performance.now() + ms;
};
const onBlur = () => {
  if (browserDialog.isOpen) endIn(last.patienceMs);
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
    const dialog = { end: performance.now() + openingMs, patienceMs: longestMs };
    last = dialog;
    window.addEventListener("blur", onBlur, { once: true });
    window.addEventListener("focus", onFocus, { once: true });
    void platform()
      .channels["zelk/window"].leavesDialog()
      .catch(() => false)
      .then((hasLeft) => {
        dialog.patienceMs = hasLeft ? 0 : unwatchedMs;
        dialog.end = Math.min(dialog.end, performance.now() + dialog.patienceMs);
      });
  },

  close(): void {
    if (browserDialog.isOpen) endIn(closingMs);
  },
};
