import type { message } from "../../protocol/generated/td.ts";
import { cardWidth } from "./card/SummaryCardContent.ts";
import { isDailyCaption } from "./dailyCaption.ts";

/** In whatever language it was posted: in all of them there is a dot between the two parts of the caption. */
export function isDailySummary({ content, sending_state }: message): boolean {
  if (content["@type"] !== "messagePhoto") return false;
  const { caption, photo } = content;
  if (isDailyCaption(caption.text)) return true;
  // What is only on this machine has this one's words.
  const isCard = !sending_state && photo.sizes.some(({ width }) => width === cardWidth);
  return isCard && caption.text.includes(" · ");
}
