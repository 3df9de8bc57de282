/*
 * Draws a scrolling column of chat pictures with unread badges and hands the chosen chat to
 * onChoose. Which chats there are, and in what order, is fixed by the caller's array, while each
 * drawn row looks up the present record of its chat, so badges can change without rows moving. The
 * scroll position is set when the scrolling element appears; a later selection changes only the
 * highlight.
 */
import { useLayoutEffect, useRef, useState } from "react";
import { classNames } from "../../base/classNames.ts";
import { useSelector } from "../../base/useSelector.ts";
import { chatRowLabel } from "../../chats/list/row/chatRowLabel.ts";
import { UnreadBadge } from "../../components/badge/UnreadBadge.tsx";
import { ChatAvatar } from "../../components/pictures/ChatAvatar.tsx";
import { TapTarget } from "../../components/rows/TapTarget.tsx";
import { VirtualRows } from "../../components/rows/VirtualRows.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import { useAccount } from "../../models/useAccount.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import styles from "./ChatRail.module.css";

/**
 * In pixels. The first scroll offset and VirtualRows both count with it, so the drawn rows must
 * keep to this height or the rail opens at the wrong chat.
 */
const rowHeight = 60;

interface ChatRailProps {
  chats: readonly ChatSummary[];
  selectedId: number;
  onChoose: (chat: ChatSummary) => void;
}

/** The chats as pictures, one below the other. */
export function ChatRail({ chats, selectedId, onChoose }: ChatRailProps) {
  const { l10n } = useL10n();
  const [scroller, setScroller] = useState<HTMLDivElement | null>(null);
  // The ref keeps the index of the first render, so choosing another chat does not make the rail
  // jump. An id that is not in the list gives -1, which ends at the top like index 0.
  const first = useRef(chats.findIndex(({ chatId }) => chatId === selectedId));
  // Index 5 gives (5 - 2) * 60 = 180, which leaves two rows above it; indexes up to 2 give 0. As a
  // layout effect it runs before the browser paints.
  useLayoutEffect(() => {
    // The forum that the page was opened for is in view, with what stands above it.
    if (scroller) scroller.scrollTop = Math.max(0, (first.current - 2) * rowHeight);
  }, [scroller]);
  return (
    <div ref={setScroller} className={styles.rail}>
      <VirtualRows
        scroller={scroller}
        label={l10n("tabMessages")}
        count={chats.length}
        rowHeight={rowHeight}
        keyAt={(index) => chats[index]!.chatId}
        isSelected={(index) => chats[index]!.chatId === selectedId}
        labelAt={(index) => chatRowLabel(chats[index]!)}
        onOpen={(index) => onChoose(chats[index]!)}
      >
        {(index) => (
          <RailChat
            chat={chats[index]!}
            isSelected={chats[index]!.chatId === selectedId}
            onChoose={onChoose}
          />
        )}
      </VirtualRows>
    </div>
  );
}

interface RailChatProps {
  chat: ChatSummary;
  isSelected: boolean;
  onChoose: (chat: ChatSummary) => void;
}

function RailChat({ chat, isSelected, onChoose }: RailChatProps) {
  const { chats } = useAccount();
  // A chat that the store does not find is drawn from the record in the array, so the row never
  // stands empty.
  const present = useSelector(chats, (store) => store.find(chat.chatId)) ?? chat;
  return (
    <TapTarget onTap={() => onChoose(present)}>
      <div className={classNames(styles.chat, isSelected && styles.selected)}>
        <ChatAvatar chat={present} size={44} />
        <span className={styles.badge}>
          <UnreadBadge count={present.unreadCount} muted={present.isMuted} />
        </span>
      </div>
    </TapTarget>
  );
}
