import type { TextKey } from "../l10n/texts/defineTexts.ts";
import { useLeaving } from "./useLeaving.ts";
import { useClosePage, usePageState } from "./usePage.ts";

/** Where something half made waits for the user while its page is gone. */
export interface WaitingPlace<T> {
  readonly content: T | undefined;
  keep(content: T | undefined): void;
  /** When the user throws it away: for what else belongs to it. */
  discard?(): void;
}

interface UnfinishedOptions<T> {
  /** As it is before the user changes anything. */
  readonly initial: T;
  /** Without it, going back asks all the same. */
  readonly kept?: WaitingPlace<T>;
  /** It is being finished. Who leaves meanwhile isn't asked, and finds it again when it is refused. */
  readonly isBusy?: boolean;
  /** Asked before it is thrown away. */
  readonly question?: TextKey;
  /** For what is no page. */
  onClose?(result?: unknown): void;
}

/**
 * What the user makes on a page: words, choices, whatever would be lost. Going back asks before it is thrown away, and
 * whoever is led elsewhere finds it again. There is one for each page, so that one question is enough.
 */
export function useUnfinished<T>({ initial, kept, isBusy = false, question, onClose }: UnfinishedOptions<T>) {
  const closePage = useClosePage();
  const close = onClose ?? closePage;
  const [value, show] = usePageState<T>("unfinished", () => kept?.content ?? initial);
  const isBegun = (now: T) => meaning(now) !== meaning(initial);
  const leave = useLeaving({
    isBusy: false,
    question,
    isWritten: () => !isBusy && isBegun(value),
    onLeave: () => {
      if (!isBusy) {
        kept?.keep(undefined);
        kept?.discard?.();
      }
      close();
    },
  });
  return {
    value,
    change: (next: T) => {
      show(next);
      kept?.keep(isBegun(next) ? next : undefined);
    },
    /** Closes the page: the user is done with it, or says so of a date that they had only chosen. */
    finish: (result?: unknown) => {
      // The next one may have been begun meanwhile.
      if (kept && meaning(kept.content) === meaning(value)) kept.keep(undefined);
      close(result);
    },
    /** For a button that does the same as Back. */
    leave,
  };
}

/** Blanks alone are nothing that could be lost. */
const meaning = (value: unknown): string =>
  JSON.stringify(value, (_, part: unknown) => (typeof part === "string" ? part.trim() : part)) ?? "";
