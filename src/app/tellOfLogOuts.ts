import type { AccountStore, LogOutNews } from "../auth/AccountStore.ts";
import { Deferred } from "../base/Deferred.ts";
import { copyText } from "../components/copyText.ts";
import { askToDiscard } from "../components/overlay/askToDiscard.ts";
import { confirmDialog } from "../components/overlay/confirmDialog.tsx";
import { AppStrings } from "../l10n/AppStrings.ts";
import { pageWork } from "../platform/pageWork.ts";
import type { AppLockController } from "../settings/protection/AppLockController.ts";

/** Says why an account is gone that the user didn't log out, and when Telegram still has its session. */
export function tellOfLogOuts(accounts: Pick<AccountStore, "logOutNews">, lock: AppLockController): void {
  accounts.logOutNews.listen((news) => {
    const isForAll = news.kind === "leftOpen";
    const isHidden = () => lock.locked || (lock.decoyMode && !isForAll);
    if (!isHidden()) {
      void tell(news);
      return;
    }
    const following = lock.addListener(() => {
      if (isHidden()) return;
      following.dispose();
      // Whoever came in without the PIN must not learn whose accounts there were.
      if (lock.enabled || isForAll) void tell(news);
    });
  });
}

async function tell(news: LogOutNews): Promise<void> {
  const title = "accountLoggedOutTitle";
  if (news.kind === "leftOpen") {
    await confirmDialog({ title, message: "accountSessionLeftOpen", showCancel: false });
    return;
  }
  const { name } = news;
  const message =
    name === undefined
      ? AppStrings.t("accountSessionEnded")
      : AppStrings.t("accountLoggedOutElsewhere", { value1: name });
  if (news.words.length === 0) await confirmDialog({ title, message, showCancel: false });
  else {
    // Only this page still has them: on the disk, they would be there for whoever uses the machine next.
    const ended = new Deferred<void>();
    pageWork.add(
      Promise.race([offer(title, message, news.words.join("\n\n")), ended.promise]),
      ended.resolve,
    );
  }
}

/** Nobody loses what they wrote by a press beside the dialog. */
async function offer(title: string, reason: string, words: string): Promise<void> {
  const question = {
    title,
    message: `${reason}\n\n${AppStrings.t("accountWordsLost")}`,
    words,
    confirmText: "messageActionCopy",
    cancelText: "richTextComposerDiscard",
    asker: "program",
  } as const;
  while (!(await confirmDialog(question))) if (await askToDiscard()) return;
  await copyText(words, "topicPostContentCopied");
}
