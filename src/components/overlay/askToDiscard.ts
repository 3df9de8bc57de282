import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { confirmDialog } from "./confirmDialog.tsx";

export const discardAnswers = { confirmText: "richTextComposerDiscard", destructive: true } as const;

/** Asks before something is thrown away that the user wrote, or recorded. */
export const askToDiscard = (title: TextKey = "richTextComposerDiscardQuestion"): Promise<boolean> =>
  confirmDialog({ title, ...discardAnswers });
