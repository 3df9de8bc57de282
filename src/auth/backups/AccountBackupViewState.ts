import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { type ConfirmOptions, confirmDialog } from "../../components/overlay/confirmDialog.tsx";
import { showToast } from "../../components/overlay/showToast.ts";
import { AppStrings } from "../../l10n/AppStrings.ts";
import { sizeText } from "../../l10n/sizeText.ts";
import type { AccountBackupService } from "../AccountBackupService.ts";
import { type AccountSessionBackup, backupDisplayName, backupSizeBytes } from "../AccountSessionBackup.ts";
import type { AccountStore } from "../AccountStore.ts";
import type { AuthManager } from "../AuthManager.ts";
import { authErrorText } from "../authErrors.ts";
import { isInvalidSession } from "./isInvalidSession.ts";
import { showSessionImportSheet } from "./showSessionImportSheet.tsx";

interface AccountBackupModels {
  readonly auth: AuthManager;
  readonly accounts: AccountStore;
  readonly backups: AccountBackupService;
}

/** Saves sessions and brings them back, one action at a time. */
export class AccountBackupViewState extends ChangeNotifier {
  isLoading = true;
  isBusy = false;
  /** Busy, but waiting for the user. */
  isAsking = false;
  isEnabled = true;
  backups: readonly AccountSessionBackup[] = [];

  constructor(
    private readonly models: AccountBackupModels,
    /** Lists only accounts that aren't signed in, and closes after one was brought back. */
    private readonly fromLogin: boolean,
    private readonly close: () => void,
  ) {
    super();
  }

  async load(): Promise<void> {
    const { backups: service } = this.models;
    this.isLoading = true;
    this.isEnabled = service.isEnabled;
    this.notifyListeners();
    try {
      this.backups = await (this.fromLogin ? service.listRestorableBackups() : service.listBackups());
    } catch (error) {
      showError(error);
    }
    this.isLoading = false;
    this.notifyListeners();
  }

  setEnabled(enabled: boolean): Promise<void> {
    return this.run(async () => {
      if (!enabled && !(await this.mayDeleteAll())) return;
      this.isEnabled = enabled;
      if (!enabled) this.backups = [];
      this.notifyListeners();
      const { backups } = this.models;
      try {
        await backups.setEnabled(enabled);
        if (enabled) await backups.backupActiveAccount();
      } finally {
        await this.load();
      }
    });
  }

  backUpNow(): Promise<void> {
    return this.run(async () => {
      const backup = await this.models.backups.backupActiveAccount();
      await this.load();
      showToast(AppStrings.t("accountBackupSaved", { value1: sizeText(backupSizeBytes(backup)) }));
    });
  }

  copySession(): Promise<void> {
    return this.run(async () => {
      const isSure = await this.ask({
        title: "accountBackupCopyPyrogramTitle",
        message: "accountBackupCopyPyrogramMessage",
        confirmText: "accountBackupCopyPyrogramSession",
      });
      if (!isSure) return;
      const { sessionString } = await this.models.backups.exportActiveSession();
      await navigator.clipboard.writeText(sessionString);
      showToast("accountBackupCopied");
    });
  }

  importSession(): Promise<void> {
    return this.run(async () => {
      const slot = await this.importUntilDone();
      if (slot === null) return;
      await this.welcome(slot, "accountBackupImported");
      await this.offerFreshSession(slot);
    });
  }

  /** What didn't work can be corrected. Null when the user gives up. */
  private async importUntilDone(): Promise<number | null> {
    let typed = await this.whileAsking(showSessionImportSheet());
    while (typed?.trim()) {
      try {
        return await this.models.backups.restoreSessionString(typed);
      } catch (error) {
        if (!this.isDisposed && isInvalidSession(error)) {
          await this.ask({
            title: "accountBackupInvalidTitle",
            message: "accountBackupInvalidImportedMessage",
            showCancel: false,
          });
        } else showError(error);
      }
      // Who left the page isn't led back to it.
      if (this.isDisposed) return null;
      typed = await this.whileAsking(showSessionImportSheet(typed));
    }
    return null;
  }

  restore(backup: AccountSessionBackup): Promise<void> {
    return this.run(async () => {
      const isSure = await this.ask({
        title: "accountBackupRestoreTitle",
        message: "accountBackupRestoreMessage",
        confirmText: "accountBackupRestore",
      });
      if (!isSure) return;
      let slot: number;
      try {
        slot = await this.models.backups.restore(backup);
        await this.welcome(slot, "accountBackupRestored");
      } catch (error) {
        if (this.isDisposed || !isInvalidSession(error)) throw error;
        const isUnwanted = await this.ask({
          title: "accountBackupInvalidTitle",
          message: AppStrings.t("accountBackupInvalidMessage", { value1: backupDisplayName(backup) }),
          confirmText: "accountBackupDeleteInvalidSession",
          destructive: true,
        });
        if (isUnwanted) await this.remove(backup);
        return;
      }
      await this.offerFreshSession(slot);
    });
  }

  delete(backup: AccountSessionBackup): Promise<void> {
    return this.run(async () => {
      const isSure = await this.ask({
        title: "accountBackupDeleteTitle",
        message: "accountBackupDeleteMessage",
        confirmText: "chatDelete",
        destructive: true,
      });
      if (isSure) await this.remove(backup);
    });
  }

  /** Switching it off deletes what was saved, perhaps the only way back to an account. */
  private async mayDeleteAll(): Promise<boolean> {
    const saved = await this.models.backups.listBackups();
    if (saved.length === 0) return true;
    return this.ask({
      title: "accountBackupTitle",
      message: "accountBackupOffMessage",
      confirmText: "chatDelete",
      destructive: true,
    });
  }

  private async remove(backup: AccountSessionBackup): Promise<void> {
    await this.models.backups.delete(backup);
    await this.load();
  }

  private async welcome(
    slot: number,
    textKey: "accountBackupImported" | "accountBackupRestored",
  ): Promise<void> {
    const { accounts, auth } = this.models;
    await accounts.adoptRestoredAccount(auth);
    showToast(AppStrings.t(textKey, { value1: slot }));
  }

  /** A session that no other device has. When that fails, the account stays signed in with the one it got. */
  private async offerFreshSession(slot: number): Promise<void> {
    const { accounts, auth } = this.models;
    const wantsFresh = await this.ask({
      title: "accountBackupFreshSessionTitle",
      message: "accountBackupFreshSessionMessage",
      confirmText: "accountBackupFreshSessionCreate",
      cancelText: "accountBackupFreshSessionUseRestored",
    });
    try {
      if (!wantsFresh) return;
      const fresh = await accounts.createFreshSessionFromRestoredSlot(slot, auth);
      showToast(
        fresh.requiresInteractiveLogin
          ? "accountBackupFreshSessionInteractive"
          : AppStrings.t("accountBackupFreshSessionReady", { value1: fresh.slot }),
      );
    } finally {
      if (this.fromLogin) this.close();
    }
  }

  private ask(options: ConfirmOptions): Promise<boolean> {
    return this.whileAsking(confirmDialog(options));
  }

  private async whileAsking<T>(answer: Promise<T>): Promise<T> {
    this.isAsking = true;
    this.notifyListeners();
    const given = await answer;
    this.isAsking = false;
    this.notifyListeners();
    return given;
  }

  private async run(action: () => Promise<void>): Promise<void> {
    if (this.isBusy) return;
    this.setBusy(true);
    try {
      await action();
    } catch (error) {
      showError(error);
    }
    this.setBusy(false);
  }

  private setBusy(busy: boolean): void {
    this.isBusy = busy;
    this.notifyListeners();
  }
}

function showError(error: unknown): void {
  showToast(authErrorText(error));
}
