import { showPopupMenu } from "../../components/overlay/popup/showPopupMenu.tsx";
import { pageRef } from "../../navigation/Pages.ts";
import type { ChatListViewModel } from "../model/ChatListViewModel.ts";
import type { ChatFilterOption } from "../store/ChatFilterOption.ts";
import type { ChatListViewState } from "./ChatListViewState.ts";

const allChats: ChatFilterOption = {
  title: "topicChatAllFilter",
  unreadChatCount: 0,
  unreadMessageCount: 0,
};

interface FilterMenuLook {
  /** Counts unread chats instead of messages. */
  readonly showsChatCounts: boolean;
  /** Offers only the list of all chats, with nothing in it. */
  readonly isDecoy: boolean;
}

/** Offers the folders, each with what is unread in it. */
export async function showFilterMenu(
  anchor: Element,
  model: ChatListViewModel,
  { showsChatCounts, isDecoy }: FilterMenuLook,
): Promise<void> {
  const { folderId: selected } = model.selectedFilter;
  const chosen = await showPopupMenu(
    anchor,
    (isDecoy ? [allChats] : model.filters).map((option) => ({
      value: option,
      label: option.title,
      icon: option.folderId === undefined ? ("chats" as const) : ("folder" as const),
      count: showsChatCounts ? option.unreadChatCount : option.unreadMessageCount,
      isSelected: option.folderId === selected,
    })),
  );
  if (chosen) model.selectFilter(chosen);
}

export async function showPlusMenu(anchor: Element, screen: ChatListViewState): Promise<void> {
  const page = await showPopupMenu(anchor, [
    { value: pageRef("createGroup", {}), label: "chatListCreateGroup", icon: "group" },
    { value: pageRef("createChannel", {}), label: "chatListCreateChannel", icon: "channelSolid" },
    {
      value: pageRef("addPeople", { onOpenChat: screen.openers.onOpenChat }),
      label: "chatListAddFriendOrGroup",
      icon: "personAdd",
    },
  ]);
  if (page) screen.openPage(page);
}
