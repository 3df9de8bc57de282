import { useSelector } from "../base/useSelector.ts";
import { showAdaptiveSheet } from "../components/overlay/showAdaptiveSheet.tsx";
import type { AnyKey } from "../l10n/AppLocalizations.ts";
import { AppStrings } from "../l10n/AppStrings.ts";
import { PageContent } from "../navigation/NavigatorView.tsx";
import { pageRef } from "../navigation/Pages.ts";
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
  const openSheet = (page: Parameters<typeof PageContent>[0]["page"], label: AnyKey) =>
    void showAdaptiveSheet(() => <PageContent page={page} />, { isTall: true, label: AppStrings.t(label) });
  return {
    openSearch: () => void navigator.push("chatSearch", chat),
    openPinned: () => void navigator.push("pinnedMessages", chat),
    openFolders: () => void navigator.push("chatFolders", { chatId }),
    openManagement: () => void navigator.push("groupManagement", chat),
    openScheduled: () => openSheet(pageRef("scheduledMessages", { chatId }), "composerScheduledMessages"),
    openSummary: () => openSheet(pageRef("chatSummary", chat), "summarySheetTitle"),
    openAlbum: (titleKey: AnyKey) => openMedia(0, titleKey),
    openFiles: (titleKey: AnyKey) => openMedia(1, titleKey),
    openVideos: (titleKey: AnyKey) => openMedia(4, titleKey),
  };
}
