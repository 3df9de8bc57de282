import type { TextKey } from "../../l10n/texts/defineTexts.ts";
import type { AppIconName } from "../icons/AppIcon.tsx";

/** Something to do with what a row shows, offered behind its row and in its menu. */
export interface SwipeActionItem {
  readonly labelKey: TextKey;
  readonly color: string;
  readonly icon: AppIconName;
  readonly onTap: () => void;
}
