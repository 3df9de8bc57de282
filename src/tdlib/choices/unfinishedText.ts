import { remember } from "../../platform/remember.ts";
import type { TdAccount } from "../TdAccount.ts";
import type { ChoiceName } from "./PendingChoices.ts";

/** What the user wrote last for a `KeptText` and Telegram doesn't have: they didn't finish it, or it was refused. */
export const unfinishedText = ({ preferences }: Pick<TdAccount, "preferences">, name: ChoiceName) => ({
  get content(): string | undefined {
    return preferences.getString(`refused.${name}`);
  },
  keep(text: string | undefined): void {
    remember(preferences, `refused.${name}`, text);
  },
});
