import { UnreadBadgeOverflowMode } from "../../theme/appearanceChoices.ts";
import { useTheme } from "../../theme/useTheme.ts";

/** A count as badges show it: the user may want no more than "99+". */
export function useBadgeLabel(count: number): string {
  return useTheme((theme) => UnreadBadgeOverflowMode.format(theme.unreadBadgeOverflowMode, count));
}
