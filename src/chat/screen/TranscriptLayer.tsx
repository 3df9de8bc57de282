import { useCallback, useMemo, useState } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useModels } from "../../models/useModels.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import { BubbleWidthContext } from "../bubbles/BubbleWidth.ts";
import { SelectToHereButton } from "../selection/SelectToHereButton.tsx";
import { selectionInset } from "../selection/selectionInset.ts";
import { TranscriptList } from "../transcript/TranscriptList.tsx";
import { useChatScreen } from "./ChatScreen.ts";
import { createInteractions } from "./createInteractions.ts";
import { EntryView } from "./EntryView.tsx";
import type { AdEntry, TranscriptEntry } from "./entries/TranscriptEntry.ts";
import { ChatJumpToBottomButton } from "./overlays/ChatJumpToBottomButton.tsx";
import { ChatNewMessagesBanner } from "./overlays/ChatNewMessagesBanner.tsx";
import { places } from "./places.ts";
import styles from "./TranscriptLayer.module.css";

/** The messages, and what floats over them. */
export function TranscriptLayer() {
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
  const isPlaced = useSelector(state, (screen) => screen.isPlaced);
  const isSelecting = useSelector(state.selection, (selection) => selection.isActive);
  const title = useSelector(model, (chat) => chat.title);
  const render = useCallback(
    (entry: TranscriptEntry | AdEntry) =>
      "adSlot" in entry ? (
        <AdView slot={entry.adSlot} />
      ) : (
        <EntryView entry={entry} model={model} interactions={interactions} />
      ),
    [model, interactions],
  );
  return (
    <div className={styles.layer}>
      <BubbleWidthContext value={isSelecting ? width - selectionInset : width}>
        <TranscriptList
          ref={state.attach}
          rows={rows}
          render={render}
          label={title}
          isAtFoot={!isPlaced}
          onMove={state.onMove}
          onWidth={setWidth}
        />
      </BubbleWidthContext>
      {isSelecting ? <SelectToHereButton /> : <Floating />}
    </div>
  );
}

function AdView({ slot }: { slot: number }) {
  const { ads } = useModels();
  const { state } = useChatScreen();
  const isSelecting = useSelector(state.selection, (selection) => selection.isActive);
  return ads?.render(slot, isSelecting);
}

function Floating() {
  const { model, state } = useChatScreen();
  const hasPinnedBar = useSelector(
    model,
    (chat) => chat.pinnedMessage !== undefined && !chat.pinnedDismissed,
  );
  const count = useSelector(state, (screen) => screen.bannerCount);
  const showsJump = useSelector(state, (screen) => screen.showJumpToBottom);
  const PinnedBar = hasPinnedBar ? places.pinnedBar : undefined;
  const returnToLatest = () => void state.returnToLatest();
  const leadsDown = !state.openAtLatest;
  return (
    <>
      {PinnedBar && (
        <div className={styles.pinned}>
          <PinnedBar />
        </div>
      )}
      {count > 0 && !leadsDown && (
        <div className={styles.unreadAbove} data-below-pinned={PinnedBar && true}>
          <ChatNewMessagesBanner count={count} leadsDown={false} onTap={state.jumpToFirstUnread} />
        </div>
      )}
      {count > 0 && leadsDown ? (
        <div className={styles.floating}>
          <ChatNewMessagesBanner count={count} leadsDown onTap={returnToLatest} />
        </div>
      ) : (
        showsJump && (
          <div className={styles.floating}>
            <ChatJumpToBottomButton onTap={returnToLatest} />
          </div>
        )
      )}
    </>
  );
}
