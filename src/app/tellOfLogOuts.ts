import type { AccountStore, LogOutNews } from "../auth/AccountStore.ts";
import { confirmDialog } from "../components/overlay/confirmDialog.tsx";
import { AppStrings } from "../l10n/AppStrings.ts";
import type { AppLockController } from "../settings/protection/AppLockController.ts";

/** Says why an account is gone that the user didn't log out, and when Telegram still has its session. */
export function tellOfLogOuts(accounts: Pick<AccountStore, "logOutNews">, lock: AppLockController): void {
  accounts.logOutNews.listen((news) => {
    if (!lock.locked) {
      if (!lock.decoyMode || news.kind === "leftOpen") tell(news);
      return;
    }
    const unlocking = lock.addListener(() => {
      if (lock.locked) return;
      unlocking.dispose();
      // Whoever came in without the PIN must not learn whose accounts there were.
      const isOwner = lock.enabled && !lock.decoyMode;
      if (isOwner || news.kind === "leftOpen") tell(news);
    });
  });
}

function tell(news: LogOutNews): void {
  const message =
    news.kind === "leftOpen"
      ? "accountSessionLeftOpen"
      : AppStrings.t("accountLoggedOutElsewhere", { value1: news.name });
  void confirmDialog({ title: "accountLoggedOutTitle", message, showCancel: false });
}
