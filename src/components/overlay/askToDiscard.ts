import { confirmDialog } from "./confirmDialog.tsx";

/** Asks before something is thrown away that the user wrote. */
export const askToDiscard = (): Promise<boolean> =>
  confirmDialog({
    title: "richTextComposerDiscardQuestion",
    confirmText: "richTextComposerDiscard",
    destructive: true,
  });
