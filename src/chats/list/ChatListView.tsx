import { useEffect, useLayoutEffect, useState } from "react";
import { useSelector } from "../../base/useSelector.ts";
import { useAccount } from "../../models/useAccount.ts";
import { useModels } from "../../models/useModels.ts";
import { useNavigator } from "../../navigation/usePage.ts";
import { useTheme } from "../../theme/useTheme.ts";
import { ChatWallpaperLayer } from "../../theme/wallpaper/ChatWallpaperLayer.tsx";
import type { ChatListController } from "../model/ChatListController.ts";
import { ChatListViewModel } from "../model/ChatListViewModel.ts";
import { ChatListHeader } from "./ChatListHeader.tsx";
import { ChatListItems } from "./ChatListItems.tsx";
import { type ChatListOpeners, ChatListViewState } from "./ChatListViewState.ts";

interface ChatListViewProps extends ChatListOpeners {
  controller: ChatListController;
  /** The chat that is shown beside the list. */
  selectedChatId?: number;
}

/** The chats tab. Without openers it opens everything over itself. */
export function ChatListView({ controller, selectedChatId, ...openers }: ChatListViewProps) {
  const { onOpenChat, onOpenPage, onDeleted } = openers;
  const { ghostMode, platform } = useModels();
  const account = useAccount();
  const navigator = useNavigator();
  const [screen] = useState(
    () =>
      new ChatListViewState(
        new ChatListViewModel(account, ghostMode, controller),
        navigator,
        platform.preferences,
      ),
  );
  useLayoutEffect(() => {
    screen.openers = { onOpenChat, onOpenPage, onDeleted };
  }, [screen, onOpenChat, onOpenPage, onDeleted]);
  useEffect(() => {
    screen.connect();
    return () => screen.dispose();
  }, [screen]);
  useEffect(() => {
    screen.follow(controller);
    const subscription = controller.addListener(() => screen.follow(controller));
    return () => subscription.dispose();
  }, [screen, controller]);

  const { wallpaperId, hasFolders } = useTheme((theme) => ({
    wallpaperId: theme.chatWallpaperId,
    hasFolders: theme.showChatFolderFilter,
  }));
  const isAllFilter = useSelector(screen.model, (model) => model.isAllFilter);
  useEffect(() => {
    // Without the menu there would be no way out of the folder.
    if (!hasFolders && !isAllFilter) screen.model.selectAllFilter();
  }, [screen, hasFolders, isAllFilter]);

  return (
    <ChatWallpaperLayer wallpaperId={wallpaperId}>
      <ChatListHeader screen={screen} />
      <ChatListItems screen={screen} selectedChatId={selectedChatId} />
    </ChatWallpaperLayer>
  );
}
