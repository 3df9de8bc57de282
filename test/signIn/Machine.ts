import type { AnswerRules } from "../../simulator/AnswerRules.ts";
import { SimulatedBindings } from "../../simulator/testing/SimulatedBindings.ts";
import { storeOnFiles } from "../../simulator/testing/storeOnFiles.ts";
import { AccountBackupService } from "../../src/auth/AccountBackupService.ts";
import { AccountStore } from "../../src/auth/AccountStore.ts";
import { AuthManager } from "../../src/auth/AuthManager.ts";
import { ReviewLoginCodeService } from "../../src/auth/ReviewLoginCodeService.ts";
import { installPlatform } from "../../src/platform/Platform.ts";
import { type PreferenceValue, SnapshotPreferences } from "../../src/platform/Preferences.ts";
import { createTestPlatform } from "../../src/platform/testing/createTestPlatform.ts";
import { MemoryFiles } from "../../src/platform/testing/MemoryFiles.ts";
import { TdClient } from "../../src/tdlib/TdClient.ts";

/** What is left of a program when it is killed. */
export interface Disk {
  readonly preferences: Readonly<Record<string, PreferenceValue>>;
  readonly files: Readonly<Record<string, Uint8Array>>;
}

const emptyDisk: Disk = { preferences: {}, files: {} };

class RecordedFiles extends MemoryFiles {
  constructor(
    files: Disk["files"],
    private readonly onChange: () => void,
  ) {
    super(files);
  }

  override async write(path: string, content: string | Uint8Array): Promise<void> {
    await super.write(path, content);
    this.onChange();
  }

  override async delete(path: string): Promise<void> {
    await super.delete(path);
    this.onChange();
  }
}

/** The program's accounts on a simulated Telegram, and every state in which its disk ever was. */
export class Machine {
  readonly history: Disk[] = [];
  readonly library: SimulatedBindings;
  readonly client: TdClient;
  readonly backups: AccountBackupService;
  readonly auth: AuthManager;
  readonly accounts: AccountStore;
  private readonly stored: Record<string, PreferenceValue>;
  private readonly files: RecordedFiles;

  private constructor(disk: Disk, answers: AnswerRules) {
    this.stored = { ...disk.preferences };
    this.files = new RecordedFiles(disk.files, () => this.note());
    const platform = {
      ...createTestPlatform(),
      files: this.files,
      preferences: new SnapshotPreferences(disk.preferences, async (changes) => {
        for (const [key, value] of Object.entries(changes)) {
          if (value === null) delete this.stored[key];
          else this.stored[key] = value;
        }
        this.note();
      }),
    };
    installPlatform(platform);
    const files = storeOnFiles(this.files);
    this.library = new SimulatedBindings({ start: "phone", chats: 0, files, answers });
    this.client = new TdClient(this.library, platform);
    this.backups = new AccountBackupService(this.client, platform);
    this.auth = new AuthManager({
      client: this.client,
      backups: this.backups,
      reviewCodes: new ReviewLoginCodeService(platform.http, platform.settings),
      preferences: platform.preferences,
      hasBuildCredentials: true,
    });
    this.accounts = new AccountStore({
      client: this.client,
      preferences: platform.preferences,
      backups: this.backups,
      unsentWords: () => [],
    });
  }

  /** Starts the program and waits until it has found its accounts; `prepare` sees it before. */
  static async start(
    disk: Disk = emptyDisk,
    prepare?: (machine: Machine) => void,
    answers: AnswerRules = {},
  ): Promise<Machine> {
    const machine = new Machine(disk, answers);
    prepare?.(machine);
    await machine.auth.start();
    await machine.accounts.recoverPendingAddOnStartup(machine.auth);
    return machine;
  }

  get disk(): Disk {
    return this.history.at(-1)!;
  }

  kill(): void {
    this.library.dispose();
  }

  async signIn(phone: string): Promise<void> {
    await this.until("waitPhoneNumber");
    await this.auth.submitPhone(phone);
    await this.until("waitCode");
    await this.auth.submitCode("12345");
    if (this.auth.step.kind === "waitPassword") await this.auth.submitPassword("lighthouse");
    await this.until("ready");
    await this.accounts.refresh();
  }

  until(kind: AuthManager["step"]["kind"]): Promise<void> {
    if (this.auth.step.kind === kind) return Promise.resolve();
    return new Promise((resolve) => {
      const listening = this.auth.addListener(() => {
        if (this.auth.step.kind !== kind) return;
        listening.dispose();
        resolve();
      });
    });
  }

  private note(): void {
    this.history.push({ preferences: { ...this.stored }, files: this.files.snapshot() });
  }
}
