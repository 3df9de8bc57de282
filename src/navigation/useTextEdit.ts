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
    const { unfinished } = kept;
    // Who goes on with it in another run may not know what others have made of the text since.
    const seen = unfinished.seen ?? kept.seen;
    const finish = kept.beginChange(seen);
    const edited = await navigator.push("editField", {
      ...input,
      text: kept.shown?.text ?? "",
      kept: { content: unfinished.content, keep: (text) => unfinished.keep(text, seen) },
    });
    if (edited === undefined) return;
    if (edited || !isRequired) finish({ text: edited });
    unfinished.keep(undefined);
  };
}
