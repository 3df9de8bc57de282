import { useEffect, useState } from "react";
import { shallowEqual, useSelector } from "../../base/useSelector.ts";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { NavHeader } from "../../components/NavHeader.tsx";
import { LazyRows } from "../../components/rows/LazyRows.tsx";
import { PagesEnd } from "../../components/rows/PagesEnd.tsx";
import { groupText } from "../../l10n/groupText.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { roleOf } from "../../people/roleOf.ts";
import { usePeople } from "../../people/usePeople.ts";
import page from "../../theme/page.module.css";
import { useTheme } from "../../theme/useTheme.ts";
import { ChatWallpaperLayer } from "../../theme/wallpaper/ChatWallpaperLayer.tsx";
import { EventLog } from "./EventLog.ts";
import { EventRow } from "./EventRow.tsx";
import styles from "./GroupManagementLogView.module.css";

/** What was done in a group or channel lately, for its administrators. */
export function GroupManagementLogView({ chatId }: Pages["eventLog"]["input"]) {
  const { l10n } = useL10n();
  const wallpaperId = useTheme((theme) => theme.chatWallpaperId);
  const isAdmin = usePeople(chatId, (people) => roleOf(people.group(chatId)?.status) !== "member");
  const isChannel = usePeople(chatId, (people) => people.isChannel(chatId));
  // Each refresh opens the log anew.
  const [round, setRound] = useState(0);
  return (
    <ChatWallpaperLayer wallpaperId={wallpaperId}>
      <div className={styles.page}>
        <NavHeader
          title={groupText("groupManagementLogTitle", isChannel)}
          trailing={
            isAdmin && (
              <IconButton icon="refresh" label={l10n("summaryRetry")} onTap={() => setRound(round + 1)} />
            )
          }
        />
        {isAdmin ? (
          <Events key={round} chatId={chatId} />
        ) : (
          <EmptyState icon="lock" title={groupText("groupManagementLogNoPermission", isChannel)} />
        )}
      </div>
    </ChatWallpaperLayer>
  );
}

function Events({ chatId }: { chatId: number }) {
  const { l10n } = useL10n();
  const { td } = useAccount();
  const [log] = useState(() => new EventLog(td, chatId));
  useEffect(() => {
    void log.loadMore();
    return () => log.dispose();
  }, [log]);
  const [scroller, setScroller] = useState<HTMLElement | null>(null);
  const { items, state } = useSelector(log, ({ items, state }) => ({ items, state }), shallowEqual);
  return (
    <div ref={setScroller} className={page.scroller}>
      {scroller && items.length > 0 && (
        <LazyRows
          scroller={scroller}
          label={l10n("groupManagementLogTitle")}
          count={items.length}
          rowHeight={70}
          isMeasured
          keyAt={(index) => items[index]!.id}
          onNearEnd={() => state === "idle" && void log.loadMore()}
          loaded={items}
        >
          {(index) => <EventRow event={items[index]!} />}
        </LazyRows>
      )}
      {state === "complete" && items.length === 0 && (
        <EmptyState icon="clockHistory" title="groupManagementLogEmpty" />
      )}
      <PagesEnd list={log} />
    </div>
  );
}
