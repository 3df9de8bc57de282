import type { KeptText } from "../tdlib/choices/KeptText.ts";
import type { Pages } from "./Pages.ts";
import { useNavigator } from "./usePage.ts";

interface TextEdit extends Omit<Pages["editField"]["input"], "text" | "kept"> {
  /** An empty text changes nothing. */
  readonly isRequired?: boolean;
}

/** Lets the user change a text that Telegram keeps, on a page of its own. */
export function useTextEdit(): (kept: KeptText, edit: TextEdit) => Promise<void> {
  const navigator = useNavigator();
  return async (kept, { isRequired, ...input }) => {
    const finish = kept.beginChange();
    const edited = await navigator.push("editField", {
      ...input,
      text: kept.shown?.text ?? "",
      kept: kept.unfinished,
    });
    if (edited === undefined) return;
    if (edited || !isRequired) finish({ text: edited });
    kept.unfinished.keep(undefined);
  };
}
