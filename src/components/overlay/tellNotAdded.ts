import type { Account } from "../../models/Account.ts";
import type { NotAdded } from "../../people/addMembers.ts";
import { notAddedText } from "../../people/notAddedText.ts";
import { confirmDialog } from "./confirmDialog.tsx";

/** Names those who couldn't be added, if there are any. */
export function tellNotAdded(
  notAdded: readonly NotAdded[],
  { td, people }: Pick<Account, "people" | "td">,
): void {
  if (notAdded.length === 0) return;
  const message = notAddedText(notAdded, people);
  void confirmDialog({ title: "addMembersIncomplete", message, owner: td, showCancel: false });
}
