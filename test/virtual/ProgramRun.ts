import { buildSettings } from "../../protocol/BuildSettings.ts";
import type { PreferenceChanges } from "../../protocol/HostServices.ts";
import type { OpenAccounts } from "../../src/app/accounts/OpenAccounts.ts";
import { nothingBlocked, openTestAccounts } from "../../src/app/testing/openTestAccounts.ts";
import type { PrepareLocalMedia } from "../../src/chat/model/ChatModelServices.ts";
import { ChatViewModel, type ChatViewModelOptions } from "../../src/chat/model/ChatViewModel.ts";
import type { Account } from "../../src/models/Account.ts";
import { createHostPlatform } from "../../src/platform/host/createHostPlatform.ts";
import type { HostConnection } from "../../src/platform/host/HostConnection.ts";
import { installPlatform } from "../../src/platform/Platform.ts";
import type { Preferences } from "../../src/platform/Preferences.ts";
import { createTestPlatform } from "../../src/platform/testing/createTestPlatform.ts";
import { TdClient } from "../../src/tdlib/TdClient.ts";
import type { Host } from "./Host.ts";
import type { Machine } from "./Machine.ts";
import { MortalBindings } from "./MortalBindings.ts";
import { PageBrowser } from "./PageBrowser.ts";
import { SignedInUsers } from "./SignedInUsers.ts";

const longestStart = 10_000;

/** One run of the program: its own models over a library of its own. */
export class ProgramRun {
  /** When everything ended at once. */
  diedAt: number | undefined;
  /** So many things happen yet until it does. */
  private fuse = Number.POSITIVE_INFINITY;
  private readonly browser: PageBrowser;
  private reachesHost = true;
  readonly library: MortalBindings;
  private readonly client: TdClient;
  private readonly accounts: OpenAccounts;
  readonly users: SignedInUsers;
  private readonly services = {
    ghostMode: { suppressReadReceipts: false },
  };

  constructor(
    private readonly machine: Machine,
    private readonly host: Host,
    distance: number,
  ) {
    const { files, options, time } = machine;
    this.browser = new PageBrowser(machine.browserStorage);
    const platform = { ...createTestPlatform(), preferences: this.openPreferences(), files };
    installPlatform(platform);
    const fate = { goesOn: () => this.goesOn(), nextTask: (run: () => void) => time.nextTask(run) };
    this.library = new MortalBindings(fate, { ...options, distance, isOffline: machine.isOffline });
    this.client = new TdClient(this.library, platform);
    const prepare: PrepareLocalMedia = async ({ path, kind }, _, sendAsFile) => {
      await new Promise((resolve) => setTimeout(resolve, 20));
      return { path, kind: sendAsFile ? "document" : kind };
    };
    this.accounts = openTestAccounts(this.client, nothingBlocked, prepare);
    this.users = new SignedInUsers(machine, this.client, platform, this.accounts);
  }

  /** The page's own way to the host. */
  private openPreferences(): Preferences {
    const { host } = this;
    const call = async (_: string, changes: PreferenceChanges) => {
      // Whoever has stopped is told nothing.
      const never = new Promise<void>(() => {});
      if (!this.goesOn() || !this.reachesHost) return never;
      await host.write(changes);
      return this.isDead ? never : undefined;
    };
    const welcome = {
      sessionId: String(Math.random()),
      preferences: host.preferences,
      settings: buildSettings,
      device: {},
      bearers: [],
      directories: {},
    };
    const connection = { welcome, call, ended: new Promise(() => {}) };
    return createHostPlatform(connection as unknown as HostConnection, () => {}).preferences;
  }

  get isDead(): boolean {
    return this.diedAt !== undefined;
  }

  /** Something happens at which the machine may stop. */
  private goesOn(): boolean {
    if (this.isDead) return false;
    this.fuse -= 1;
    if (this.fuse >= 0) return true;
    this.diedAt = this.machine.time.now;
    this.host.stop();
    return false;
  }

  /** Everything ends after so many more things that happen. */
  endAfter(things: number): void {
    this.fuse = things;
  }

  /** Everything ends now. */
  end(): void {
    this.diedAt ??= this.machine.time.now;
    this.library.dispose();
    this.browser.end();
  }

  get account(): Account {
    return this.accounts.active;
  }

  /** Somebody comes in with the decoy PIN, or the user with theirs. */
  hideAccounts(isHiding: boolean): void {
    this.client.hideAccounts(isHiding);
  }

  /** Resolves when somebody would be shown their chats. */
  async start(): Promise<void> {
    this.users.start();
    for (let waited = 0; !this.users.areKnown; waited += 20) {
      if (waited > longestStart) throw new Error("The program doesn't start");
      await this.machine.time.pass(20);
    }
  }

  open(chatId: number, options: Partial<ChatViewModelOptions> = {}, account = this.account): ChatViewModel {
    const { services } = this;
    const model = new ChatViewModel({ chatId, account, services, ...options });
    model.onAppear();
    return model;
  }

  /** The page hears that it ends. Nobody knows whether its last words reach the host. */
  hide(): void {
    this.reachesHost = Math.random() < 0.5;
    this.browser.hide();
  }
}
