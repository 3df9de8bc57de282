import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { tellNotAdded } from "../../components/overlay/tellNotAdded.ts";
import { isLackOfRights } from "../../l10n/refusalText.ts";
import { useAccount } from "../../models/useAccount.ts";
import { PageContent } from "../../navigation/NavigatorView.tsx";
import { type Pages, pageRef } from "../../navigation/Pages.ts";
import { useClosePage } from "../../navigation/usePage.ts";
import { addMembers } from "../../people/addMembers.ts";

/** Adds contacts to a group or channel. Who couldn't be added is named. */
export function AddMembersView({ chatId }: Pages["addMembers"]["input"]) {
  const account = useAccount();
  const close = useClosePage();
  const add = async (userIds: readonly number[]) => {
    try {
      const notAdded = await addMembers(account, chatId, userIds);
      if (notAdded.length < userIds.length) close();
      tellNotAdded(notAdded, account);
    } catch (error) {
      if (isLackOfRights(error)) showToast("addMembersInvitePermissionError");
      else showFailure(error);
    }
  };
  const picker = pageRef("contactPicker", { title: "addMembersInviteMembersTitle", onSubmit: add });
  return <PageContent page={picker} />;
}
