/*
 * Opens two popup menus of the chat list and acts on the answer. The value behind a menu entry is
 * itself what the next call needs: a filter option for the model, or a page reference for the
 * screen. A falsy answer changes nothing.
 */
import { showPopupMenu } from "../../components/overlay/popup/showPopupMenu.tsx";
import { pageRef } from "../../navigation/Pages.ts";
import type { ChatListViewModel } from "../model/ChatListViewModel.ts";
import type { ChatListViewState } from "./ChatListViewState.ts";

/** Offers the folders, each with its unread messages or chats. */
export async function showFilterMenu(
  anchor: Element,
  model: ChatListViewModel,
  showsChatCounts: boolean,
): Promise<void> {
  // Undefined when the selected option has no folder; the comparison below then marks that option,
  // since its `folderId` is undefined too.
  const { folderId: selected } = model.selectedFilter;
  const chosen = await showPopupMenu(
    anchor,
    model.filters.map((option) => ({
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
  // The page for adding people takes the screen's `onOpenChat` along, as it may lead on to a chat.
  const page = await showPopupMenu(anchor, [
    { value: pageRef("createGroup", {}), label: "chatListCreateGroup", icon: "group" },
    { value: pageRef("createChannel", {}), label: "chatListCreateChannel", icon: "channel" },
    {
      value: pageRef("addPeople", { onOpenChat: screen.openers.onOpenChat }),
      label: "chatListAddFriendOrGroup",
      icon: "personAdd",
    },
  ]);
  if (page) screen.openPage(page);
}
