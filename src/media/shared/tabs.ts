import type { SearchMessagesFilter$Input } from "../../../protocol/generated/td.ts";
import type { AnyKey } from "../../l10n/AppLocalizations.ts";

type Filter = NonNullable<SearchMessagesFilter$Input>["@type"];

export type MediaKind = "photos" | "files" | "links" | "voice" | "videos" | "music";

interface MediaTab {
  readonly labelKey: AnyKey;
  readonly filter: Filter;
  readonly kind: MediaKind;
}

/** In the order in which they are shown; pages that open here name them by their index. */
export const tabs: readonly MediaTab[] = [
  {
    labelKey: "sharedMediaPhotosAndVideos",
    filter: "searchMessagesFilterPhotoAndVideo",
    kind: "photos",
  },
  { labelKey: "topicPostContentFile", filter: "searchMessagesFilterDocument", kind: "files" },
  { labelKey: "sharedMediaLinks", filter: "searchMessagesFilterUrl", kind: "links" },
  { labelKey: "sharedMediaVoice", filter: "searchMessagesFilterVoiceNote", kind: "voice" },
  { labelKey: "sharedMediaVideos", filter: "searchMessagesFilterVideo", kind: "videos" },
  { labelKey: "profileDetailMusic", filter: "searchMessagesFilterAudio", kind: "music" },
];

/** Tabs whose files can be here or not, and be looked through by that. */
export function hasFileFilter(tab: number): boolean {
  return tabs[tab]!.kind === "files" || tabs[tab]!.kind === "videos";
}
