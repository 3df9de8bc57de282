import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { AppLockController } from "../../settings/protection/AppLockController.ts";
import type { ThemeController } from "../../theme/ThemeController.ts";
import type { UnreadBadgeModel } from "./UnreadBadgeModel.ts";

/** The one number that all badges show: messages or chats, as the user chose. */
export class BadgeCount extends ChangeNotifier {
  private current = 0;

  constructor(
    private readonly unread: UnreadBadgeModel,
    private readonly theme: Pick<ThemeController, "addListener" | "unreadBadgeMode">,
    private readonly lock: Pick<AppLockController, "addListener" | "decoyMode" | "hasDecoyPin" | "locked">,
  ) {
    super();
    for (const model of [unread, theme, lock]) model.addListener(() => this.update());
    this.update();
  }

  get value(): number {
    return this.current;
  }

  private update(): void {
    const { unread, theme, lock } = this;
    const count = theme.unreadBadgeMode === "chats" ? unread.unreadChatCount : unread.unreadMessageCount;
    // Whoever is shown an empty chat list must not be told what is in the real one, nor have seen it before.
    const next = lock.decoyMode || (lock.locked && lock.hasDecoyPin) ? 0 : count;
    if (next === this.current) return;
    this.current = next;
    this.notifyListeners();
  }
}
