import { useEffect, useState } from "react";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { NavHeader } from "../../components/NavHeader.tsx";
import { LazyRows } from "../../components/rows/LazyRows.tsx";
import { PagesEnd } from "../../components/rows/PagesEnd.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useTheme } from "../../theme/useTheme.ts";
import { ChatWallpaperLayer } from "../../theme/wallpaper/ChatWallpaperLayer.tsx";
import { BlockedUserRow } from "./BlockedUserRow.tsx";
import { BlockedUsers } from "./BlockedUsers.ts";
import styles from "./BlockedUsersView.module.css";

/** Who can't write to the user. */
export function BlockedUsersView() {
  const { l10n } = useL10n();
  const account = useAccount();
  const wallpaperId = useTheme((theme) => theme.chatWallpaperId);
  const [blocked] = useState(() => new BlockedUsers(account));
  useEffect(() => {
    void blocked.loadMore();
    return () => blocked.dispose();
  }, [blocked]);
  const { items, state } = useSelector(blocked, ({ items, state }) => ({ items, state }), shallowEqual);
  const [scroller, setScroller] = useState<HTMLElement | null>(null);
  return (
    <ChatWallpaperLayer wallpaperId={wallpaperId}>
      <NavHeader title="privacyBlockedUsers" />
      <div ref={setScroller} className={styles.scroller}>
        {scroller && (
          <LazyRows
            scroller={scroller}
            label={l10n("privacyBlockedUsers")}
            count={items.length}
            rowHeight={64}
            keyAt={(index) => items[index]!}
            onNearEnd={() => blocked.state === "idle" && void blocked.loadMore()}
            loaded={items}
          >
            {(index) => {
              const userId = items[index]!;
              return <BlockedUserRow userId={userId} onUnblock={() => blocked.unblock(userId)} />;
            }}
          </LazyRows>
        )}
        {state === "complete" && items.length === 0 && (
          <EmptyState icon="prohibit" title="privacyBlockedUsersEmpty" />
        )}
        <PagesEnd list={blocked} />
      </div>
    </ChatWallpaperLayer>
  );
}
