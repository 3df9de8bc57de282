/*
 * Makes the texts that media rows show: titles, addresses, durations and download states. Titles
 * and addresses are picked from a list of candidates, the most telling first, with a general text
 * at the end, so that a row without metadata still has something to show. The functions keep no
 * state and work from the message or file state they are given.
 */
import { oneLine } from "../../../base/oneLine.ts";
import { DateText } from "../../../l10n/DateText.ts";
import { durationText } from "../../../l10n/durationText.ts";
import { shortSizeText } from "../../../l10n/shortSizeText.ts";
import { telegramText } from "../../../l10n/telegramText.ts";
import type { ChatMessage } from "../../../records/ChatMessage.ts";
import { captionOf } from "../captionOf.ts";
import type { SharedFileState } from "../SharedFileState.ts";

/**
 * Skips empty strings as well as `undefined`. A string of spaces counts as a value, so candidates
 * that may be blank have to be trimmed before.
 */
const firstOf = (...values: (string | undefined)[]) => values.find((value) => value) ?? "";

export const fromSource = (source: string | undefined) =>
  source ? telegramText("sharedMediaFromSource", { value1: source }) : "";

/**
 * Fractions are dropped, so 61.9 is shown as 61 seconds; zero or less gives an empty text.
 */
export const durationOf = (seconds = 0) => (seconds > 0 ? durationText(Math.floor(seconds)) : "");

export function linkTitle(message: ChatMessage): string {
  const { linkPreview } = message;
  return firstOf(
    oneLine(linkPreview?.title),
    oneLine(linkPreview?.siteName),
    oneLine(captionOf(message)),
    telegramText("sharedMediaLinks"),
  );
}

/** The address that the message leads to; its whole text when none can be made out. */
export function linkAddress(message: ChatMessage): string {
  const { linkPreview } = message;
  const text = captionOf(message);
  const address = /https?:\/\/\S+/.exec(text)?.[0];
  return firstOf(linkPreview?.url.trim(), linkPreview?.displayUrl.trim(), address, linkIn(message), text);
}

/** A link that is written without "https", or lies behind other words. */
function linkIn({ text, textEntities }: ChatMessage): string | undefined {
  const link = textEntities.find(({ type }) => /^textEntityType(Text)?Url$/.test(type));
  // TDLib counts `offset` and `length` in UTF-16 units, as `slice` does, so emoji before the link
  // need no conversion. Offset 4 and length 13 cut "example.org/b" out of "See example.org/b now".
  return link && (link.url ?? text.slice(link.offset, link.offset + link.length));
}

export function videoTitle(message: ChatMessage): string {
  const date = { value1: DateText.listLabel(message.date) };
  return oneLine(captionOf(message)) || telegramText("sharedMediaVideoTitleWithDate", date);
}

export function musicTitle({ music }: ChatMessage): string {
  return firstOf(oneLine(music?.title), oneLine(music?.performer), telegramText("profileDetailMusic"));
}

/** How much of the file is here; `size` stands in until that is known. */
export function downloadLabel(state: SharedFileState | undefined, size: number): string {
  const total = shortSizeText(state?.totalSize || size);
  const received = state?.downloadedSize ?? 0;
  // Asked before the received bytes are looked at: a finished file has received bytes too and
  // would otherwise be shown as still in progress.
  if (state?.isCompleted) return telegramText("sharedMediaDownloadedSize", { value1: total });
  if (received < 1) return telegramText("sharedMediaNotDownloadedSize", { value1: total });
  return telegramText("sharedMediaDownloadProgress", { value1: shortSizeText(received), value2: total });
}
