import type { AccountBackupService } from "../../auth/AccountBackupService.ts";
import type { AccountStore } from "../../auth/AccountStore.ts";
import type { AuthManager } from "../../auth/AuthManager.ts";
import type { TdClient } from "../../tdlib/TdClient.ts";
import type { AppLockController } from "./AppLockController.ts";

interface LockedModels {
  readonly client: Pick<TdClient, "configuredSlots" | "activeSlot">;
  readonly accounts: Pick<AccountStore, "logOutAccount">;
  readonly auth: AuthManager;
  readonly backups: Pick<AccountBackupService, "deleteAll">;
}

/**
 * The way out for somebody who forgot the PIN, and for anybody who never knew it: whatever the lock
 * protects is gone before it opens. If the program ends on the way, it is still locked.
 */
export async function resetAppLock(lock: AppLockController, models: LockedModels): Promise<void> {
  const { client, accounts, auth, backups } = models;
  const others = client.configuredSlots.filter((slot) => slot !== client.activeSlot);
  for (const slot of [...others, client.activeSlot]) await accounts.logOutAccount(slot, auth);
  // Each would sign its account in again, without asking for anything.
  await backups.deleteAll();
  await lock.disable();
}
