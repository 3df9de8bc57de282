import { confirmDialog } from "../../components/overlay/confirmDialog.tsx";
import { showToast } from "../../components/overlay/showToast.ts";
import { isLackOfRights, refusalText } from "../../l10n/refusalText.ts";
import { useAccount } from "../../models/useAccount.ts";
import { PageContent } from "../../navigation/NavigatorView.tsx";
import { type Pages, pageRef } from "../../navigation/Pages.ts";
import { useClosePage } from "../../navigation/usePage.ts";
import { addMembers } from "../../people/addMembers.ts";
import { notAddedText } from "../../people/notAddedText.ts";

/** Adds contacts to a group or channel. Who couldn't be added is named. */
export function AddMembersView({ chatId }: Pages["addMembers"]["input"]) {
  const account = useAccount();
  const close = useClosePage();
  const add = async (userIds: readonly number[]) => {
    try {
      const notAdded = await addMembers(account, chatId, userIds);
      if (notAdded.length < userIds.length) close();
      if (notAdded.length === 0) return;
      const message = notAddedText(notAdded, account.people);
      void confirmDialog({ title: "addMembersIncomplete", message, showCancel: false });
    } catch (error) {
      showToast(isLackOfRights(error) ? "addMembersInvitePermissionError" : refusalText(error));
    }
  };
  const picker = pageRef("contactPicker", { title: "addMembersInviteMembersTitle", onSubmit: add });
  return <PageContent page={picker} />;
}
