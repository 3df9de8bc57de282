import { useAccount } from "../models/useAccount.ts";
import { PageContent } from "../navigation/NavigatorView.tsx";
import { pageRef } from "../navigation/Pages.ts";
import { useNavigator } from "../navigation/usePage.ts";

/** Whoever belongs to a new group is chosen first; then it gets its name. */
export function CreateGroupView() {
  const navigator = useNavigator();
  const { group } = useAccount().newChats;
  const page = pageRef("contactPicker", {
    title: "createGroupStartGroupChat",
    doneLabel: "createGroupNext",
    kept: {
      content: group.form.userIds,
      keep: (userIds) => group.change({ userIds }),
      discard: () => group.discard(),
    },
    onSubmit: async (userIds) => {
      await navigator.push("nameGroup", { userIds });
    },
  });
  return <PageContent page={page} />;
}
