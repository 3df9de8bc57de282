import { isOtherAnswer } from "./isOtherAnswer.ts";
import type { SummaryResult } from "./SummaryResult.ts";

const askedPoints = 3;

/**
 * Whether a reply can go out without anybody's eye on it: it tells of the chat, in whatever dress, and gets as far as the
 * third point or the next step.
 */
export function isSummary(result: SummaryResult, told: readonly string[]): boolean {
  const { bullets, todo } = result;
  const isWhole = bullets.length >= askedPoints || (bullets.length > 0 && todo !== "");
  return isWhole && !isOtherAnswer(result, told);
}
