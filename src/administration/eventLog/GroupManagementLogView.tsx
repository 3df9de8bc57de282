/*
 * Shows the log page of one chat: a header over either the list of events or a notice that the
 * viewer may not see them. The outer component decides by the viewer's role and counts refreshes,
 * and the inner one owns the EventLog it lists. Refreshing changes the inner component's key, so
 * React unmounts it, which disposes the old log, and mounts another that loads from the newest
 * event.
 */
import { useEffect, useState } from "react";
import { IconButton } from "../../components/controls/IconButton.tsx";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { NavHeader } from "../../components/NavHeader.tsx";
import { PagedRows } from "../../components/rows/PagedRows.tsx";
import { groupText } from "../../l10n/groupText.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { Pages } from "../../navigation/Pages.ts";
import { roleOf } from "../../people/roleOf.ts";
import { usePeople } from "../../people/usePeople.ts";
import { useTheme } from "../../theme/useTheme.ts";
import { ChatWallpaperLayer } from "../../theme/wallpaper/ChatWallpaperLayer.tsx";
import { EventLog } from "./EventLog.ts";
import { EventRow } from "./EventRow.tsx";
import styles from "./GroupManagementLogView.module.css";

/** What was done in a group or channel lately, for its administrators. */
export function GroupManagementLogView({ chatId }: Pages["eventLog"]["input"]) {
  const { l10n } = useL10n();
  const wallpaperId = useTheme((theme) => theme.chatWallpaperId);
  // Read through usePeople, so losing the role while the page is open takes away both the list and
  // the refresh button.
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
  const account = useAccount();
  // The function form makes one log per mount rather than one per render. It keeps the account and
  // chat it was made with; a new key is what replaces it.
  const [log] = useState(() => new EventLog(account, chatId));
  // The log listens to people and TDLib updates from its constructor on, so it has to be let go
  // when the list unmounts.
  useEffect(() => () => log.dispose(), [log]);
  return (
    <PagedRows
      list={log}
      label={l10n("groupManagementLogTitle")}
      rowHeight={70}
      isMeasured
      keyOf={({ id }) => id}
      empty={<EmptyState icon="clockHistory" title="groupManagementLogEmpty" />}
    >
      {(event) => <EventRow event={event} />}
    </PagedRows>
  );
}
