import { newMembers } from "../../components/overlay/newMembers.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { unlessRefused } from "../../components/overlay/unlessRefused.ts";
import { isLackOfRights } from "../../l10n/refusalText.ts";
import { useAccount } from "../../models/useAccount.ts";
import { PageContent } from "../../navigation/NavigatorView.tsx";
import { type Pages, pageRef } from "../../navigation/Pages.ts";
import { useClosePage } from "../../navigation/usePage.ts";
import { unfinishedMembers } from "../../people/unfinishedMembers.ts";

/** Adds contacts to a group or channel. Who couldn't be added is named. */
export function AddMembersView({ chatId }: Pages["addMembers"]["input"]) {
  const account = useAccount();
  const close = useClosePage();
  const kept = unfinishedMembers(account.td, chatId);
  const add = async (userIds: readonly number[]) => {
    const adding = newMembers(account, chatId).choose(Object.fromEntries(userIds.map((id) => [id, true])));
    const isDone = await unlessRefused(adding, (error) => {
      if (isLackOfRights(error)) showToast("addMembersInvitePermissionError");
      else showFailure(error);
    });
    if (!isDone) return;
    kept.keep(undefined);
    close();
  };
  const picker = pageRef("contactPicker", { title: "addMembersInviteMembersTitle", kept, onSubmit: add });
  return <PageContent page={picker} />;
}
