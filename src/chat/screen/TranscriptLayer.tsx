import { memo, useCallback, useMemo, useState } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { ProgressRing } from "../../components/controls/ProgressRing.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useModels } from "../../models/useModels.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import { BubbleWidthContext } from "../bubbles/BubbleWidth.ts";
import { PinnedBar } from "../pinned/PinnedBar.tsx";
import { SelectToHereButton } from "../selection/SelectToHereButton.tsx";
import { selectionInset } from "../selection/selectionInset.ts";
import { TranscriptList } from "../transcript/TranscriptList.tsx";
import { useChatScreen } from "./ChatScreen.ts";
import { createInteractions } from "./createInteractions.ts";
import { EntryView } from "./EntryView.tsx";
import type { AdEntry, EndEntry, TranscriptEntry } from "./entries/TranscriptEntry.ts";
import { FailedEndView } from "./FailedEndView.tsx";
import { ChatJumpToBottomButton } from "./overlays/ChatJumpToBottomButton.tsx";
import { ChatNewMessagesBanner } from "./overlays/ChatNewMessagesBanner.tsx";
import { UnseenVoice } from "./overlays/UnseenVoice.tsx";
import { WayThere } from "./overlays/WayThere.tsx";
import styles from "./TranscriptLayer.module.css";

/** What lies above it is covered, in layout pixels. */
const pinnedBarFoot = 60;

/** The messages, and what floats over them. */
export const TranscriptLayer = memo(function TranscriptLayer() {
  const { model, state } = useChatScreen();
  const navigator = useNavigator();
  const account = useAccount();
  const models = useModels();
  const interactions = useMemo(
    () => createInteractions(state, navigator, account, models),
    [state, navigator, account, models],
  );
  const [width, setWidth] = useState(360);
  const rows = useSelector(state, (screen) => screen.rows);
  const hasOpened = useSelector(state, (screen) => screen.hasOpened);
  const isSelecting = useSelector(state.selection, (selection) => selection.isActive);
  const title = useSelector(model, (chat) => chat.title);
  const hasPinnedBar = useSelector(
    model,
    (chat) => chat.pinnedMessage !== undefined && !chat.pinnedDismissed,
  );
  const render = useCallback(
    (entry: TranscriptEntry | AdEntry | EndEntry) => {
      if ("adSlot" in entry) return <AdView slot={entry.adSlot} />;
      if ("end" in entry) return <FailedEndView model={model} end={entry.end} />;
      return <EntryView entry={entry} model={model} interactions={interactions} />;
    },
    [model, interactions],
  );
  const goToEnd = useCallback(
    () => void state.jumps.toNewest({ isAtOnce: true }).catch(showFailure),
    [state],
  );
  return (
    <div className={styles.layer}>
      <BubbleWidthContext value={isSelecting ? width - selectionInset : width}>
        <TranscriptList
          ref={state.attach}
          rows={rows}
          render={render}
          label={title}
          headroom={hasPinnedBar ? pinnedBarFoot : 0}
          isAtFoot={!hasOpened}
          onMove={state.onMove}
          onEnd={goToEnd}
          onWidth={setWidth}
        />
      </BubbleWidthContext>
      {isSelecting ? (
        <SelectToHereButton />
      ) : (
        hasPinnedBar && (
          <div className={styles.pinned}>
            <PinnedBar />
          </div>
        )
      )}
      <Floating isBelowOthers={hasPinnedBar || isSelecting} isAboveOthers={isSelecting} />
    </div>
  );
});

function AdView({ slot }: { slot: number }) {
  const { ads } = useModels();
  const { state } = useChatScreen();
  const isSelecting = useSelector(state.selection, (selection) => selection.isActive);
  return ads?.render(slot, isSelecting);
}

interface Surroundings {
  /** Something else stands at the upper edge. */
  isBelowOthers: boolean;
  /** The same for the lower one. */
  isAboveOthers: boolean;
}

function Floating({ isBelowOthers, isAboveOthers }: Surroundings) {
  const { l10n } = useL10n();
  const { state } = useChatScreen();
  const { showsJump, unread, unreadCount, awaited } = useSelector(state, (screen) => screen.floating);
  const returnToLatest = () => void state.jumps.toNewest().catch(showFailure);
  const jumpToFirstUnread = () => void state.jumps.toFirstUnread().catch(showFailure);
  const readOn = () => void state.jumps.readOn().catch(showFailure);
  const atFoot = {
    className: styles.floating,
    "data-above-others": isAboveOthers || undefined,
    focusList: state.focusMessages,
  };
  const isBannerOnTop = unread === "above" || state.openAtLatest;
  return (
    <>
      {awaited && (
        <div className={styles.awaited} data-end={awaited} data-below-others={isBelowOthers || undefined}>
          <ProgressRing label={l10n("topicChatLoading")} />
        </div>
      )}
      <UnseenVoice {...atFoot} className={styles.voice} />
      {unread && isBannerOnTop && (
        <WayThere
          className={styles.unreadAbove}
          data-below-others={isBelowOthers || undefined}
          focusList={state.focusMessages}
        >
          <ChatNewMessagesBanner
            count={unreadCount}
            leadsDown={unread === "below"}
            onTap={jumpToFirstUnread}
          />
        </WayThere>
      )}
      {unread && !isBannerOnTop ? (
        <WayThere {...atFoot}>
          <ChatNewMessagesBanner count={unreadCount} leadsDown onTap={readOn} />
        </WayThere>
      ) : (
        showsJump && (
          <WayThere {...atFoot}>
            <ChatJumpToBottomButton onTap={returnToLatest} />
          </WayThere>
        )
      )}
    </>
  );
}
