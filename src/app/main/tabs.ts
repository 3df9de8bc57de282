import type { ComponentType } from "react";
import { TopicChannelsView } from "../../channels/tab/TopicChannelsView.tsx";
import type { AppIconName } from "../../components/icons/AppIcon.tsx";
import { ContactsView } from "../../contacts/ContactsView.tsx";
import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import { MomentsView } from "../../moments/tab/MomentsView.tsx";
import { type PageRef, pageRef } from "../../navigation/Pages.ts";
import type { ThemeController } from "../../theme/ThemeController.ts";

/** The chat list's tab, which the main view draws itself. */
export const messagesTab = 0;

/** What a tab's first page is given. */
interface TabPageProps {
  /** Shows a page beside the tab; without it the tab opens pages over itself. */
  readonly onOpenPage?: (page: PageRef) => void;
}

export interface MainTabItem {
  readonly id: number;
  readonly labelKey: TextKey;
  readonly icon: AppIconName;
  /** What to do, where nothing is open beside the tab. */
  readonly emptyKey: TextKey;
  readonly isShown: (theme: ThemeController) => boolean;
  /** Stands beside the tab when nothing else does. */
  readonly detail?: PageRef;
  /** Absent for the chat list. */
  readonly Page?: ComponentType<TabPageProps>;
}

const always = () => true;

/** In the order of their ids. */
export const tabs: readonly MainTabItem[] = [
  {
    id: messagesTab,
    labelKey: "tabMessages",
    icon: "chatSolid",
    emptyKey: "tabSelectChat",
    isShown: always,
  },
  {
    id: 1,
    labelKey: "tabChannels",
    icon: "topics",
    emptyKey: "tabSelectChannelContent",
    isShown: (theme) => theme.showChannelsTab,
    Page: TopicChannelsView,
  },
  {
    id: 2,
    labelKey: "tabContacts",
    icon: "addressBook",
    emptyKey: "tabSelectContact",
    isShown: always,
    Page: ContactsView,
  },
  {
    id: 3,
    labelKey: "tabMoments",
    icon: "moments",
    emptyKey: "tabFriendMoments",
    isShown: (theme) => theme.showMomentsTab,
    Page: MomentsView,
    detail: pageRef("channelMoments", { title: "tabFriendMoments", showsBack: false }),
  },
];
