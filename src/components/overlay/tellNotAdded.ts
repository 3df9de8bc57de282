import type { NotAdded } from "../../people/addMembers.ts";
import { notAddedText } from "../../people/notAddedText.ts";
import type { People } from "../../people/People.ts";
import { confirmDialog } from "./confirmDialog.tsx";

/** Names those who couldn't be added, if there are any. */
export function tellNotAdded(notAdded: readonly NotAdded[], people: People): void {
  if (notAdded.length === 0) return;
  const message = notAddedText(notAdded, people);
  void confirmDialog({ title: "addMembersIncomplete", message, showCancel: false });
}
