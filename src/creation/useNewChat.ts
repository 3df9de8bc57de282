import { showFailure } from "../components/overlay/showFailure.ts";
import { tellNotAdded } from "../components/overlay/tellNotAdded.ts";
import type { TextKey } from "../l10n/texts/defineTexts.ts";
import { pickAvatar } from "../media/avatars/pickAvatar.ts";
import { useAccount } from "../models/useAccount.ts";
import { useLatestNavigator } from "../navigation/usePage.ts";
import type { CreatedChat } from "./NewChat.ts";

/** What the pages that make groups and channels do with one, and say of it. */
export function useNewChat(kind: "group" | "channel") {
  const account = useAccount();
  const navigator = useLatestNavigator();
  const chat = account.newChats[kind];
  const firstPage = kind === "group" ? "createGroup" : "createChannel";
  // Also on a page that was opened anew while the chat was being made.
  const isWanted = () => navigator().entries.some(({ page }) => page?.name === firstPage);

  const pickPhoto = async () => {
    try {
      const photo = await pickAvatar(navigator(), account.td, kind);
      if (photo) chat.change({ photo });
    } catch (error) {
      showFailure(error);
    }
  };
  /** The new chat; undefined when there is none, or when the user has gone elsewhere meanwhile. */
  const create = async (
    title: string,
    failure: TextKey,
    userIds?: readonly number[],
  ): Promise<CreatedChat | undefined> => {
    try {
      const created = await chat.create(title, userIds);
      if (!created) return undefined;
      if (created.photoRefusal) showFailure(created.photoRefusal, "createGroupPhotoFailed");
      tellNotAdded(created.notAdded, account);
      return isWanted() ? created : undefined;
    } catch (error) {
      showFailure(error, failure);
      return undefined;
    }
  };
  return { chat, pickPhoto, create };
}
