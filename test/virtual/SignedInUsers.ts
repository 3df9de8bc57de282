import type { AuthorizationState } from "../../protocol/generated/td.ts";
import { userIdOf } from "../../simulator/signIn/session.ts";
import { codes } from "../../simulator/signIn/testNumbers.ts";
import type { OpenAccounts } from "../../src/app/accounts/OpenAccounts.ts";
import { AccountBackupService } from "../../src/auth/AccountBackupService.ts";
import { AccountStore } from "../../src/auth/AccountStore.ts";
import { AuthManager } from "../../src/auth/AuthManager.ts";
import { ReviewLoginCodeService } from "../../src/auth/ReviewLoginCodeService.ts";
import { reportError } from "../../src/base/reportError.ts";
import type { Account } from "../../src/models/Account.ts";
import type { Platform } from "../../src/platform/Platform.ts";
import type { TdAccount } from "../../src/tdlib/TdAccount.ts";
import type { TdClient } from "../../src/tdlib/TdClient.ts";
import { type Machine, phones } from "./Machine.ts";

type State = AuthorizationState["@type"];

const unknown: State = "authorizationStateWaitTdlibParameters";
/** Each step of signing in shows after a while. */
const stepMs = 5000;

/** Who is signed in to a run of the program. The second user may log out and come back; the first one stays. */
export class SignedInUsers {
  private readonly auth: AuthManager;
  private readonly store: AccountStore;
  private readonly states = new Map<TdAccount, State>();
  private isSecondLeaving = false;

  constructor(
    private readonly machine: Machine,
    private readonly client: TdClient,
    platform: Platform,
    private readonly accounts: OpenAccounts,
  ) {
    const { preferences, http, settings } = platform;
    const backups = new AccountBackupService(client, platform);
    const reviewCodes = new ReviewLoginCodeService(http, settings);
    this.auth = new AuthManager({ client, backups, reviewCodes, preferences, hasBuildCredentials: true });
    this.store = new AccountStore({ client, preferences, backups, unsentWords: () => [] });
  }

  start(): void {
    this.client.accountOpened.listen((td) => {
      this.states.set(td, unknown);
      td.updates.listen((update) => {
        if (update["@type"] === "updateAuthorizationState")
          this.states.set(td, update.authorization_state["@type"]);
      });
    });
    if (this.machine.users === 1) void this.client.start();
    else {
      void this.auth.start();
      this.store.recoverPendingAddOnStartup(this.auth).catch(reportError);
    }
  }

  /** The library has told of each account who is signed in there, if anybody is. */
  get areKnown(): boolean {
    return this.states.size > 0 && ![...this.states.values()].includes(unknown);
  }

  get slots(): readonly number[] {
    return this.client.configuredSlots;
  }

  has(user = 0): boolean {
    return user === 0 || (!this.isSecondLeaving && this.find(user) !== undefined);
  }

  accountOf(user = 0): Account {
    return this.find(user)!;
  }

  private find(user: number): Account | undefined {
    const id = userIdOf({ phone: phones[user]! });
    const ready = this.client.openAccounts.filter((td) => this.states.get(td) === "authorizationStateReady");
    return ready.map((td) => this.accounts.of(td)).find(({ people }) => people.myId === id);
  }

  /** Whose chats are on the screen. */
  show(user = 0): void {
    this.store.switchTo(this.accountOf(user).td.slot, this.auth);
  }

  logOutSecond(): void {
    this.isSecondLeaving = true;
    this.store.logOutAccount(this.accountOf(1).td.slot, this.auth).catch(reportError);
  }

  async signInSecond(): Promise<void> {
    const { machine, auth } = this;
    this.store.addAccount(auth);
    await machine.time.pass(100);
    const steps = [() => {}, () => auth.submitPhone(phones[1]), () => auth.submitCode(codes.digits)];
    for (const step of steps) {
      if (machine.run.isDead) return;
      machine.tellLine();
      void step();
      await machine.time.pass(stepMs);
    }
    this.isSecondLeaving = false;
  }
}
