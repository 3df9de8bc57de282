import type { message } from "../../protocol/generated/td.ts";
import { cardWidth } from "./card/SummaryCardContent.ts";
import { isDailyCaption } from "./dailyCaption.ts";

/** In whatever language it was posted. Of one's own, an edited card counts as well: its caption may have become any other. */
export function isDailySummary({ content, edit_date }: message, isOwn = false): boolean {
  if (content["@type"] !== "messagePhoto") return false;
  const { caption, photo } = content;
  if (isDailyCaption(caption.text)) return true;
  const isCard = photo.sizes.some(({ width }) => width === cardWidth);
  // In all languages there is a dot between the two parts of the caption.
  return isCard && (caption.text.includes(" · ") || (isOwn && edit_date > 0));
}
