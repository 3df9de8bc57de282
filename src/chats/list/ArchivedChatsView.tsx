import { useState } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { EmptyState } from "../../components/labels/EmptyState.tsx";
import { LoadFailure } from "../../components/labels/LoadFailure.tsx";
import { NavHeader } from "../../components/NavHeader.tsx";
import { TapTarget } from "../../components/rows/TapTarget.tsx";
import { VirtualRows } from "../../components/rows/VirtualRows.tsx";
import { useL10n } from "../../l10n/useL10n.ts";
import type { ChatTarget } from "../../navigation/Pages.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import page from "../../theme/page.module.css";
import { ChatListSelection } from "../model/ChatListSelection.ts";
import { useStartedModel } from "../model/useStartedModel.ts";
import { ChatRowView } from "./row/ChatRowView.tsx";
import { chatRowHeight } from "./row/chatRowHeight.ts";
import { chatRowLabel } from "./row/chatRowLabel.ts";

/** The chats that the main list folds into one row. */
export function ArchivedChatsView({ onOpenChat }: { onOpenChat?: (chat: ChatTarget) => void }) {
  const { l10n } = useL10n();
  const navigator = useNavigator();
  const model = useStartedModel();
  const chats = useSelector(model, () => model.archivedChats);
  const isLoading = useSelector(model, () => model.store.isOpening("archive"));
  const error = useSelector(model, () => model.store.errorOf("archive"));
  const [scroller, setScroller] = useState<HTMLDivElement | null>(null);
  const open = (chat: ChatSummary) => {
    model.takeMarkOff(chat);
    const selection = ChatListSelection.fromChat(chat);
    if (onOpenChat) onOpenChat(selection);
    else void navigator.push("chat", { chatId: selection.chatId, title: selection.title });
  };
  return (
    <div className={page.page}>
      <NavHeader title="archivedChatsGroupAssistant" />
      <div ref={setScroller} className={page.scroller}>
        {chats.length === 0 &&
          !isLoading &&
          (error ? (
            <LoadFailure error={error} onRetry={() => void model.store.load("archive", 100)} />
          ) : (
            <EmptyState title="chatListNoChats" icon="archive" />
          ))}
        <VirtualRows
          scroller={scroller}
          label={l10n("archivedChatsGroupAssistant")}
          count={chats.length}
          rowHeight={chatRowHeight}
          keyAt={(index) => chats[index]!.chatId}
          labelAt={(index) => chatRowLabel(chats[index]!)}
          onOpen={(index) => open(chats[index]!)}
          onNearEnd={() => void model.store.load("archive", 100)}
        >
          {(index) => (
            <TapTarget onTap={() => open(chats[index]!)}>
              <ChatRowView
                chat={chats[index]!}
                mutedBadges
                onMarkRead={() => model.markRead(chats[index]!)}
              />
            </TapTarget>
          )}
        </VirtualRows>
      </div>
    </div>
  );
}
