import { memo } from "react";
import { SwipeRow } from "../../components/swipe/SwipeRow.tsx";
import type { ChatSummary } from "../../records/ChatSummary.ts";
import type { ChatListViewState } from "./ChatListViewState.ts";
import { ChatRowView } from "./row/ChatRowView.tsx";

interface ChatItemProps {
  chat: ChatSummary;
  screen: ChatListViewState;
  isSelected: boolean;
  isSwipeOpen: boolean;
}

/** A chat of the main view's list. It draws itself again only for another record of its chat. */
export const ChatItem = memo(function ChatItem({ chat, screen, isSelected, isSwipeOpen }: ChatItemProps) {
  const { model } = screen;
  return (
    <SwipeRow
      actions={screen.actionsFor(chat)}
      isOpen={isSwipeOpen}
      onOpenChange={(isOpen) => {
        if (isOpen) screen.setOpenSwipe(chat.chatId);
        else if (screen.openSwipeChatId === chat.chatId) screen.setOpenSwipe(null);
      }}
      onTap={() => screen.openChat(chat)}
      onMenu={(at) => void screen.openMenu(chat, at)}
    >
      <ChatRowView
        chat={chat}
        selected={isSelected}
        onMarkRead={() => model.markRead(chat)}
        onJoinSponsored={() => model.joinSponsoredChat(chat)}
      />
    </SwipeRow>
  );
});
