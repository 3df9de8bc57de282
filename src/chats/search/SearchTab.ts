import type { MessageContent, SearchMessagesFilter$Input } from "../../../protocol/generated/td.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { telegramText } from "../../l10n/telegramText.ts";
import { tabs as mediaTabs } from "../../media/shared/tabs.ts";

export type SearchTab = "chats" | "posts" | "media" | "links" | "files" | "music" | "voice";
export type MessageTab = Exclude<SearchTab, "chats">;

export const SearchTab = {
  values: ["chats", "posts", "media", "links", "files", "music", "voice"] as const satisfies SearchTab[],

  label(tab: SearchTab): string {
    return labels[tab]();
  },

  filterOf(tab: MessageTab): SearchMessagesFilter$Input {
    return { "@type": filters[tab] };
  },

  /** Whether the tab has this also without a word to look for. */
  has(tab: MessageTab, content: MessageContent): boolean {
    return mediaTabs.find(({ filter }) => filter === filters[tab])?.has(content) ?? false;
  },
};

const labels: Readonly<Record<SearchTab, () => string>> = {
  chats: () => AppStrings.t("audioSearchChatTab"),
  posts: () => telegramText("chatSearchMessageResultLabel").replace(/[[\]]/g, ""),
  media: () => telegramText("sharedMediaPhotosAndVideos"),
  links: () => telegramText("sharedMediaLinks"),
  files: () => telegramText("topicPostContentFile"),
  music: () => AppStrings.t("profileDetailMusic"),
  voice: () => telegramText("sharedMediaVoice"),
};

const filters = {
  posts: "searchMessagesFilterEmpty",
  media: "searchMessagesFilterPhotoAndVideo",
  links: "searchMessagesFilterUrl",
  files: "searchMessagesFilterDocument",
  music: "searchMessagesFilterAudio",
  voice: "searchMessagesFilterVoiceNote",
} as const;
