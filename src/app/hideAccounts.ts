import type { AppLockController } from "../settings/protection/AppLockController.ts";
import type { TdClient } from "../tdlib/TdClient.ts";

/**
 * Accounts are shown from the moment at which the program is opened with its PIN until it is opened with the decoy
 * PIN. What was shown when it is locked stays behind the pad.
 */
export function hideAccounts(lock: AppLockController, client: Pick<TdClient, "hideAccounts">): void {
  client.hideAccounts(lock.locked);
  lock.addListener(() => {
    if (!lock.locked) client.hideAccounts(lock.decoyMode);
  });
}
