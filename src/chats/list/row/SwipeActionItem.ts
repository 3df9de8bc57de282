import type { AppIconName } from "../../../components/icons/AppIcon.tsx";

/** Something to do with a chat, offered behind its row and in its menu. */
export interface SwipeActionItem {
  readonly labelKey: string;
  readonly color: string;
  readonly icon: AppIconName;
  readonly onTap: () => void;
}
