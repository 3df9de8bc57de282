/*
 * Lists the blocked users in front of the chat wallpaper. One list object lives as long as the
 * page: rows get their ids from it and hand unblocking back to it, and it drops an id once the
 * request has gone through.
 */
import { useEffect, useState } from "react";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { NavHeader } from "../../components/NavHeader.tsx";
import { PagedRows } from "../../components/rows/PagedRows.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useTheme } from "../../theme/useTheme.ts";
import { ChatWallpaperLayer } from "../../theme/wallpaper/ChatWallpaperLayer.tsx";
import { BlockedUserRow } from "./BlockedUserRow.tsx";
import { BlockedUsers } from "./BlockedUsers.ts";

/** Who can't write to the user. */
export function BlockedUsersView() {
  const { l10n } = useL10n();
  const account = useAccount();
  const wallpaperId = useTheme((theme) => theme.chatWallpaperId);
  // Passed as a function so that the list is made once; otherwise each render would build another,
  // which would listen to the account's updates too.
  const [blocked] = useState(() => new BlockedUsers(account));
  // Ends the list together with the page.
  useEffect(() => () => blocked.dispose(), [blocked]);
  return (
    <ChatWallpaperLayer wallpaperId={wallpaperId}>
      <NavHeader title="privacyBlockedUsers" />
      <PagedRows
        list={blocked}
        label={l10n("privacyBlockedUsers")}
        rowHeight={64}
        keyOf={(userId) => userId}
        empty={<EmptyState icon="prohibit" title="privacyBlockedUsersEmpty" />}
      >
        {(userId) => <BlockedUserRow userId={userId} onUnblock={() => blocked.unblock(userId)} />}
      </PagedRows>
    </ChatWallpaperLayer>
  );
}
