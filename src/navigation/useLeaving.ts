import { confirmDialog } from "../components/overlay/confirmDialog.tsx";
import { useBackHandler } from "./usePage.ts";

interface LeavingOptions {
  /** What is on its way can't be left. */
  readonly isBusy: boolean;
  /** Something would be lost. */
  readonly isWritten: () => boolean;
  readonly onLeave: () => void;
}

/** The way out of a page on which somebody writes, for Back and for the page's own button: it asks before work is lost. */
export function useLeaving({ isBusy, isWritten, onLeave }: LeavingOptions): () => void {
  const leave = async () => {
    if (isBusy) return;
    const question = {
      title: "richTextComposerDiscardQuestion",
      confirmText: "richTextComposerDiscard",
      destructive: true,
    };
    if (!isWritten() || (await confirmDialog(question))) onLeave();
  };
  useBackHandler(() => {
    void leave();
    return true;
  });
  return () => void leave();
}
