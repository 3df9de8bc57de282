/*
 * Turns the loaded messages into the list that a tab shows. A message has to pass the tab's kind,
 * then the download filter, then the search; what is left is stripped of repeated music or, for
 * videos, sorted by how much of the file is here. Other kinds keep the order they came in. The
 * result is worked out anew on each call and the given list isn't changed.
 */
import { NameQuery } from "../../base/names/NameQuery.ts";
import type { ChatMessage } from "../../records/ChatMessage.ts";
import type { SharedFileState } from "./SharedFileState.ts";
import type { MediaKind } from "./tabs.ts";

export type FileFilter = "all" | "downloaded" | "notDownloaded";

interface Selection {
  readonly kind: MediaKind;
  /** The newest first. */
  readonly messages: readonly ChatMessage[];
  readonly query: string;
  /** Telegram found it itself, in whatever way it compares words. */
  isFound?(message: ChatMessage): boolean;
  readonly fileFilter: FileFilter;
  stateOf(message: ChatMessage): SharedFileState | undefined;
  /** The title of the message's chat. */
  sourceOf(message: ChatMessage): string;
}

/** Those messages that a tab shows, in its order. */
export function shownItems(selection: Selection): readonly ChatMessage[] {
  // `stateOf` is taken off the object and called without it, so it mustn't rely on `this`.
  const { kind, messages, fileFilter, stateOf } = selection;
  const query = new NameQuery(selection.query);
  const items = messages.filter((message) => {
    if (kind === "photos" && !message.image) return false;
    const isHere = stateOf(message)?.isCompleted ?? false;
    // A message without a file state counts as not downloaded, so it passes "notDownloaded" and
    // fails "downloaded".
    if (fileFilter !== "all" && isHere !== (fileFilter === "downloaded")) return false;
    // What Telegram found is kept even if the words can't be matched here.
    if (query.isBlank || selection.isFound?.(message)) return true;
    return query.likeness(searchText(message, selection.sourceOf(message))) > 0;
  });
  if (kind === "music") return uniqueMusic(items);
  if (kind !== "videos") return items;
  // Ranks are read once before sorting, so that comparisons agree with one another and `stateOf`
  // isn't asked again for each pair. Sorting in place is fine, as `filter` has made a new array.
  const ranks = new Map(items.map((message) => [message, rankOf(stateOf(message))]));
  return items.sort((a, b) => ranks.get(b)! - ranks.get(a)! || b.date - a.date);
}

function searchText(message: ChatMessage, source: string): string {
  const { senderName, document, music, isPlaceholder, text } = message;
  return [isPlaceholder ? "" : text, senderName, source, document?.fileName, music?.title, music?.performer]
    .map((part) => part ?? "")
    .join(" ");
}

/** What can be seen at once comes first. */
function rankOf(state: SharedFileState | undefined): number {
  if (!state) return 0;
  if (state.isCompleted) return 3;
  if (state.downloadedSize > 0) return 2;
  return state.isDownloading ? 1 : 0;
}

/** People pass the same piece around: it is listed once. */
function uniqueMusic(messages: readonly ChatMessage[]): readonly ChatMessage[] {
  const seen = new Set<string>();
  return messages.filter((message) => {
    const key = musicKey(message);
    // `add` returns the set, which is truthy, so a new key is remembered and its message kept in
    // one step. The first of equal pieces stays.
    return !seen.has(key) && seen.add(key);
  });
}

function musicKey({ music, chatId, id }: ChatMessage): string {
  if (!music) return `message:${chatId}:${id}`;
  const [title = "", performer = ""] = [music.title, music.performer].map((part) =>
    part?.trim().toLowerCase(),
  );
  // "Tide" by " Sea " with 60 seconds becomes "tide|sea|60". With no name and no duration every
  // piece would share the key "||0" and all but one would vanish, so the file's id decides then,
  // or the message's if there is no file.
  return title || performer || music.duration > 0
    ? `${title}|${performer}|${music.duration}`
    : `file:${music.file?.id ?? id}`;
}
