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
    const hadLock = lock.enabled;
    const isHidden = () => lock.locked || (lock.decoyMode && !isForAll);
    /** Whoever came in without the PIN must not learn whose accounts there were. */
    const isStranger = () => isHidden() || (lock.enabled !== hadLock && !isForAll);
    const show = async (): Promise<void> => {
      if (isHidden()) {
        const following = lock.addListener(() => {
          following.dispose();
          void show();
        });
      } else if (!isStranger()) {
        await tell(news, isStranger);
        // For them, all that lies over the pages was closed.
        if (isStranger()) void show();
      }
    };
    void show();
  });
}

async function tell(news: LogOutNews, isStranger: () => boolean): Promise<void> {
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
    const offering = offer(title, message, news.words.join("\n\n"), isStranger);
    pageWork.add(Promise.race([offering, ended.promise]), ended.resolve);
    await offering;
  }
}

/** Nobody loses what they wrote by a press beside the dialog. */
async function offer(title: string, reason: string, words: string, isStranger: () => boolean): Promise<void> {
  const question = {
    title,
    message: `${reason}\n\n${AppStrings.t("accountWordsLost")}`,
    words,
    confirmText: "messageActionCopy",
    cancelText: "richTextComposerDiscard",
    asker: "program",
  } as const;
  while (!isStranger()) {
    if (await confirmDialog(question)) return copyText(words, "topicPostContentCopied");
    if (!isStranger() && (await askToDiscard())) return;
  }
}
