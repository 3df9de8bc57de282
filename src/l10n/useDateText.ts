import { DateText } from "./DateText.ts";
import { useL10n } from "./useL10n.ts";

/** `DateText` for a view, which draws itself again when another day begins, or another time zone. */
export function useDateText(): typeof DateText {
  useL10n();
  return DateText;
}
