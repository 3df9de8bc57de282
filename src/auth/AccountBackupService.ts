import { presentTime } from "../base/presentTime.ts";
import { reportError } from "../base/reportError.ts";
import type { Platform } from "../platform/Platform.ts";
import { PrefsMigration } from "../platform/PrefsMigration.ts";
import { TDParse } from "../records/TDParse.ts";
import type { TdClient } from "../tdlib/TdClient.ts";
import {
  type AccountSessionBackup,
  backupFileName,
  decodeBackup,
  encodeBackup,
} from "./AccountSessionBackup.ts";
import { SlotInquiry } from "./SlotInquiry.ts";

const enabledKey = "zelk.accountBackup.enabled";

/**
 * Keeps one file for each account with its session string, from which the account can be signed in
 * again. Whoever reads such a file has the account: the files are private to the user.
 */
export class AccountBackupService {
  private readonly inFlight = new Map<number, Promise<void>>();

  constructor(
    private readonly client: TdClient,
    private readonly platform: Pick<Platform, "files" | "preferences">,
  ) {}

  private get directory(): string {
    return `${this.platform.files.documentsDirectory}/account_session_backups`;
  }

  get isEnabled(): boolean {
    return PrefsMigration.getBool(this.platform.preferences, enabledKey) ?? true;
  }

  async setEnabled(enabled: boolean): Promise<void> {
    // A full disk may refuse the setting; the files go all the same.
    const kept = this.platform.preferences.set(enabledKey, enabled);
    await Promise.all([kept, !enabled && this.deleteAll()]);
  }

  /** Runs in the background whenever an account becomes ready; never fails. */
  async backupActiveAccountIfEnabled(): Promise<void> {
    const slot = this.client.activeSlot;
    if (!this.isEnabled || this.inFlight.has(slot)) return;
    const saving = this.backUp(slot);
    this.inFlight.set(slot, saving);
    await saving;
    this.inFlight.delete(slot);
  }

  private async backUp(slot: number): Promise<void> {
    try {
      const backup = await this.exportActiveSession();
      // Switched off meanwhile, with all that was saved deleted.
      if (this.isEnabled) await this.save(backup, slot);
    } catch (error) {
      console.error(`☁️ [Zelk] account backup skipped: ${error}`);
    }
  }

  async backupActiveAccount(): Promise<AccountSessionBackup> {
    const slot = this.client.activeSlot;
    const backup = await this.exportActiveSession();
    await this.save(backup, slot);
    return backup;
  }

  /** The active account's session, without writing a file. */
  async exportActiveSession(): Promise<AccountSessionBackup> {
    const { client } = this;
    const slot = client.activeSlot;
    const me = await client.query({ "@type": "getMe" });
    const userId = me.id;
    const sessionString = await client.exportSessionStringForSlot(slot, userId);
    if (sessionString.trim() === "") throw new Error("TDLib session string is empty");
    client.validateSessionString(sessionString, userId);
    return {
      accountId: String(userId),
      name: TDParse.userName(me),
      phone: TDParse.formatPhone(me.phone_number),
      userId,
      createdAt: new Date(presentTime()),
      sessionString,
    };
  }

  /** The newest backup of each account, newest first. Damaged and foreign files are left alone. */
  async listBackups(): Promise<AccountSessionBackup[]> {
    const newest = new Map<string, AccountSessionBackup>();
    for (const { backup } of await this.readFiles()) {
      const known = newest.get(backup.accountId);
      if (!known || backup.createdAt > known.createdAt) newest.set(backup.accountId, backup);
    }
    return [...newest.values()].sort((a, b) => b.createdAt.getTime() - a.createdAt.getTime());
  }

  /** Without the accounts that are signed in already. */
  async listRestorableBackups(): Promise<AccountSessionBackup[]> {
    const backups = await this.listBackups();
    if (backups.length === 0) return backups;
    const inquiry = new SlotInquiry(this.client);
    const signedIn = new Set(
      await Promise.all(this.client.configuredSlots.map((slot) => inquiry.userIdOf(slot))),
    );
    return backups.filter((backup) => !signedIn.has(backup.userId ?? Number(backup.accountId)));
  }

  async delete(backup: AccountSessionBackup): Promise<void> {
    await this.deleteAccountId(backup.accountId);
  }

  async deleteAccountId(accountId: string): Promise<void> {
    // A session that ends right after the start is still being saved.
    for (const saving of this.inFlight.values())
      saving.then(() => this.deleteFilesOf(accountId)).catch(reportError);
    await this.deleteFilesOf(accountId);
  }

  private async deleteFilesOf(accountId: string): Promise<void> {
    // The user may have put copies there, under any name.
    const copies = (await this.readFiles()).filter(({ backup }) => backup.accountId === accountId);
    const paths = new Set([this.fileOf(accountId), ...copies.map(({ path }) => path)]);
    await Promise.all([...paths].map((path) => this.platform.files.delete(path)));
  }

  async deleteAll(): Promise<void> {
    await this.platform.files.delete(this.directory);
  }

  /** The slot that holds the account afterwards, active. */
  restore(backup: AccountSessionBackup): Promise<number> {
    return this.client.restoreSessionSlot(backup.sessionString);
  }

  /** Refuses a malformed text before any slot is touched. */
  async restoreSessionString(sessionString: string): Promise<number> {
    this.client.validateSessionString(sessionString);
    return this.client.restoreSessionSlot(sessionString);
  }

  private async readFiles(): Promise<{ path: string; backup: AccountSessionBackup }[]> {
    const { files } = this.platform;
    const found = [];
    for (const { name, isDirectory } of await files.list(this.directory)) {
      if (isDirectory || !name.endsWith(".json")) continue;
      const path = `${this.directory}/${name}`;
      const backup = decodeBackup(await files.readText(path).catch(() => ""));
      if (backup) found.push({ path, backup });
    }
    return found;
  }

  private save(backup: AccountSessionBackup, slot: number): Promise<void> {
    return this.platform.files.write(this.fileOf(backup.accountId), encodeBackup(backup, slot));
  }

  private fileOf(accountId: string): string {
    return `${this.directory}/${backupFileName(accountId)}`;
  }
}
