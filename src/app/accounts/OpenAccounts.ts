import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { Account } from "../../models/Account.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import type { TdClient } from "../../tdlib/TdClient.ts";

/** Every account with a client. Must exist before TDLib starts; tells when another one becomes active. */
export class OpenAccounts extends ChangeNotifier {
  private readonly accounts = new Map<TdAccount, Account>();
  private shown: TdAccount;

  constructor(
    private readonly client: TdClient,
    private readonly create: (td: TdAccount) => Account,
  ) {
    super();
    for (const td of client.openAccounts) this.of(td);
    this.shown = client.activeAccount;
    client.accountOpened.listen((td) => {
      this.of(td);
      this.follow();
    });
    client.changes.listen(() => this.follow());
  }

  /** Before any is open, an account without anything in it. */
  get active(): Account {
    return this.of(this.client.activeAccount);
  }

  private follow(): void {
    if (this.client.activeAccount === this.shown) return;
    this.shown = this.client.activeAccount;
    this.notifyListeners();
  }

  of(td: TdAccount): Account {
    const known = this.accounts.get(td);
    if (known) return known;
    const account = this.create(td);
    this.accounts.set(td, account);
    td.resources.addCallback(() => this.accounts.delete(td));
    return account;
  }
}
