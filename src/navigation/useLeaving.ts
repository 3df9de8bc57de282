import { askToDiscard } from "../components/overlay/askToDiscard.ts";
import type { TextKey } from "../l10n/texts/defineTexts.ts";
import { useBackHandler } from "./usePage.ts";

interface LeavingOptions {
  /** It is done within a moment, and can't be taken back. What waits for Telegram doesn't count: see `unlessRefused`. */
  readonly isBusy: boolean;
  /** Something would be lost. */
  readonly isWritten: () => boolean;
  readonly question?: TextKey;
  readonly onLeave: () => void;
}

/** The way out of a page on which somebody writes, for Back and for the page's own button: it asks before work is lost. */
export function useLeaving({ isBusy, isWritten, question, onLeave }: LeavingOptions): () => void {
  const leave = async () => {
    if (isBusy) return;
    if (!isWritten() || (await askToDiscard(question))) onLeave();
  };
  useBackHandler(() => {
    void leave();
    return true;
  });
  return () => void leave();
}
