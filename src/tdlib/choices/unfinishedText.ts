import { Reader } from "../../base/Reader.ts";
import type { TdAccount } from "../TdAccount.ts";
import { Unfinished } from "../Unfinished.ts";
import type { ChoiceName } from "./PendingChoices.ts";

interface Text {
  readonly text: string;
}

const read = Reader.fields<Text & { readonly seen?: readonly Text[] }>({
  text: Reader.text,
  seen: Reader.optional(Reader.list(Reader.fields<Text>({ text: Reader.text }))),
});

/** What the user wrote last for a `KeptText` and Telegram doesn't have: they didn't finish it, or it was refused. */
export function unfinishedText(td: Pick<TdAccount, "preferences">, name: ChoiceName) {
  const stored = new Unfinished(td, `unfinished.text.${name}`, read);
  return {
    get content(): string | undefined {
      return stored.content?.text;
    },
    /** What they saw there as they began; undefined for what was refused. */
    get seen(): readonly Text[] | undefined {
      return stored.content?.seen;
    },
    keep: (text: string | undefined, seen?: readonly Text[]) =>
      stored.keep(text === undefined ? undefined : { text, seen }),
  };
}
