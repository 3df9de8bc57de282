import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { Account } from "../../models/Account.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import type { TdClient } from "../../tdlib/TdClient.ts";

/** Every account with a client. Must exist before TDLib starts; tells when another one is shown. */
export class OpenAccounts extends ChangeNotifier {
  private readonly accounts = new Map<TdAccount, Account>();
  private shown: TdAccount;

  constructor(
    private readonly client: TdClient,
    private readonly create: (td: TdAccount) => Account,
  ) {
    super();
    for (const td of client.openAccounts) this.of(td);
    this.shown = client.shownAccount;
    client.accountOpened.listen((td) => void this.of(td));
    client.changes.listen(() => this.follow());
  }

  /** The one that the user sees: one without anything in it before any is open, and for the decoy PIN. */
  get active(): Account {
    return this.of(this.client.shownAccount);
  }

  of(td: TdAccount): Account {
    const known = this.accounts.get(td);
    if (known) return known;
    const account = this.create(td);
    this.accounts.set(td, account);
    td.resources.addCallback(() => this.accounts.delete(td));
    return account;
  }

  private follow(): void {
    if (this.client.shownAccount === this.shown) return;
    this.shown = this.client.shownAccount;
    this.notifyListeners();
  }
}
