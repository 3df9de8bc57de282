/*
 * Describes the tabs of shared media: the label, the TDLib search filter, the kind that decides
 * how items are shown, and a test for a message's content. Filter and test must be changed
 * together, as the one picks messages in a search and the other judges content at hand by the same
 * rule. A video passes the tests of two tabs, so a message may belong to more than one.
 */
import type { MessageContent, SearchMessagesFilter$Input } from "../../../protocol/generated/td.ts";
import type { AnyKey } from "../../l10n/AppLocalizations.ts";

/**
 * Derived from the generated protocol types, so a misspelt filter name doesn't compile.
 */
type Filter = NonNullable<SearchMessagesFilter$Input>["@type"];

export type MediaKind = "photos" | "files" | "links" | "voice" | "videos" | "music";

interface MediaTab {
  readonly labelKey: AnyKey;
  readonly filter: Filter;
  readonly kind: MediaKind;
  /** Whether the filter lets it through. */
  readonly has: (content: MessageContent) => boolean;
}

const isOf =
  (...kinds: readonly MessageContent["@type"][]) =>
  (content: MessageContent) =>
    kinds.includes(content["@type"]);

const linkTypes = ["textEntityTypeUrl", "textEntityTypeTextUrl", "textEntityTypeEmailAddress"];

function hasLink(content: MessageContent): boolean {
  const isText = content["@type"] === "messageText";
  // A text message has its entities in `text`, other contents in a caption if they have one.
  // Content with neither, such as a sticker, has no link.
  const text = isText ? content.text : "caption" in content ? content.caption : undefined;
  return text?.entities.some(({ type }) => linkTypes.includes(type["@type"])) ?? false;
}

/** In the order in which they are shown; pages that open here name them by their index. */
export const tabs: readonly MediaTab[] = [
  {
    labelKey: "sharedMediaPhotosAndVideos",
    filter: "searchMessagesFilterPhotoAndVideo",
    kind: "photos",
    has: isOf("messagePhoto", "messageVideo"),
  },
  {
    labelKey: "topicPostContentFile",
    filter: "searchMessagesFilterDocument",
    kind: "files",
    has: isOf("messageDocument"),
  },
  { labelKey: "sharedMediaLinks", filter: "searchMessagesFilterUrl", kind: "links", has: hasLink },
  {
    labelKey: "sharedMediaVoice",
    filter: "searchMessagesFilterVoiceNote",
    kind: "voice",
    has: isOf("messageVoiceNote"),
  },
  {
    labelKey: "sharedMediaVideos",
    filter: "searchMessagesFilterVideo",
    kind: "videos",
    has: isOf("messageVideo"),
  },
  {
    labelKey: "profileDetailMusic",
    filter: "searchMessagesFilterAudio",
    kind: "music",
    has: isOf("messageAudio"),
  },
];

/** Tabs whose files can be here or not, and be looked through by that. */
export function hasFileFilter(tab: number): boolean {
  // `tab` must be a valid index: the assertion checks nothing at run time, and an index past the
  // end throws here. As the tabs stand, 1 and 4 give true.
  return tabs[tab]!.kind === "files" || tabs[tab]!.kind === "videos";
}
