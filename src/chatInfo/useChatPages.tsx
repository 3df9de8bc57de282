import { useSelector } from "../base/useSelector.ts";
import type { AnyKey } from "../l10n/AppLocalizations.ts";
import { pageRef } from "../navigation/Pages.ts";
import { showPageSheet } from "../navigation/showPageSheet.tsx";
import { useNavigator } from "../navigation/usePage.ts";
import type { ChatInfoViewModel } from "./model/ChatInfoViewModel.ts";

/** The ways from a chat's page to all that belongs to the chat. */
export function useChatPages(model: ChatInfoViewModel) {
  const navigator = useNavigator();
  const title = useSelector(model, (chat) => chat.title);
  const { chatId } = model;
  const chat = { chatId, title };
  const openMedia = (initialTab: number, titleKey: AnyKey) =>
    void navigator.push("sharedMedia", { ...chat, initialTab, titleKey, hideTabs: true });
  return {
    openSearch: () => void navigator.push("chatSearch", chat),
    openPinned: () => void navigator.push("pinnedMessages", chat),
    openFolders: () => void navigator.push("chatFolders", { chatId }),
    openManagement: () => void navigator.push("groupManagement", chat),
    openScheduled: () =>
      void showPageSheet(pageRef("scheduledMessages", { chatId }), "composerScheduledMessages"),
    openSummary: () => void showPageSheet(pageRef("chatSummary", chat), "summarySheetTitle"),
    openAlbum: (titleKey: AnyKey) => openMedia(0, titleKey),
    openFiles: (titleKey: AnyKey) => openMedia(1, titleKey),
    openVideos: (titleKey: AnyKey) => openMedia(4, titleKey),
  };
}
