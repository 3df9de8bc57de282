/*
 * Listens to the updates of each open account and shows service notifications as dialogs, one call
 * of `show` for each. A dialog waits for a quiet moment first. If the notice says that the session
 * is lost, the dialog also offers to log out, and agreeing removes the account.
 */
import type { updateServiceNotification } from "../../../protocol/generated/td.ts";
import type { AccountStore } from "../../auth/AccountStore.ts";
import type { AuthManager } from "../../auth/AuthManager.ts";
import { confirmDialog } from "../../components/overlay/confirmDialog.tsx";
import { showFailure } from "../../components/overlay/showFailure.ts";
import { TDParse } from "../../records/TDParse.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import type { TdClient } from "../../tdlib/TdClient.ts";

interface NoticeServices {
  readonly client: Pick<TdClient, "accountOpened" | "openAccounts">;
  readonly accounts: Pick<AccountStore, "accounts" | "logOutAccount">;
  readonly auth: AuthManager;
}

/** Shows what Telegram itself has to say to an account. It isn't kept in any chat. */
export class ServiceNotices {
  constructor(private readonly untilQuiet: () => Promise<void>) {}

  start(services: NoticeServices): void {
    const follow = (td: TdAccount) => {
      td.updates.listen((update) => {
        if (update["@type"] !== "updateServiceNotification") return;
        this.show(services, td, update).catch(showFailure);
      });
    };
    // Accounts that are open already and those that open later need separate steps; without the
    // second, a newly added account would stay unheard.
    services.client.openAccounts.forEach(follow);
    services.client.accountOpened.listen(follow);
  }

  private async show(
    { client, accounts, auth }: NoticeServices,
    td: TdAccount,
    { type, content }: updateServiceNotification,
  ): Promise<void> {
    await this.untilQuiet();
    // The wait can be long, and the account may have been closed in the meantime.
    if (!client.openAccounts.includes(td)) return;
    // The name only matters with several accounts. If none is found, the title is plain
    // "Telegram".
    const name = accounts.accounts.find(({ slot }) => slot === td.slot)?.name;
    // Telegram has given up the session: all that is left to do is to delete its data.
    const isSessionLost = type.startsWith("AUTH_KEY_DROP_");
    const isAgreed = await confirmDialog({
      title: accounts.accounts.length > 1 && name ? `Telegram · ${name}` : "Telegram",
      message: TDParse.contentText(content).text,
      asker: "program",
      showCancel: isSessionLost,
      ...(isSessionLost && { confirmText: "settingsLogOut", destructive: true }),
    });
    // An ordinary notice ends with the dialog, whatever the answer.
    if (isSessionLost && isAgreed) await accounts.logOutAccount(td.slot, auth, "destroy");
  }
}
