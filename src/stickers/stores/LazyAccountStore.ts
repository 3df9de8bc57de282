import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";

/** A store that loads an account's things once somebody asks for them. */
export abstract class LazyAccountStore extends ChangeNotifier {
  private isStarted = false;

  constructor(protected readonly td: Pick<TdAccount, "ask" | "query">) {
    super();
  }

  loadIfNeeded(): void {
    if (this.isStarted) return;
    this.isStarted = true;
    void this.load();
  }

  protected abstract load(): Promise<void>;
}
