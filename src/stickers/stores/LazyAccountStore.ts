import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { DisposableStore } from "../../base/Disposable.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import type { TdUpdate } from "../../tdlib/TdUpdate.ts";

/** A store that loads an account's things once somebody asks for them, and follows their changes from then on. */
export abstract class LazyAccountStore extends ChangeNotifier {
  private readonly subscriptions = new DisposableStore();
  private isStarted = false;

  constructor(protected readonly td: Pick<TdAccount, "ask" | "query" | "updates">) {
    super();
  }

  loadIfNeeded(): void {
    if (this.isStarted) return;
    this.isStarted = true;
    void this.load();
    this.subscriptions.add(this.td.updates.listen((update) => this.follow(update)));
  }

  override dispose(): void {
    this.subscriptions.dispose();
    super.dispose();
  }

  protected abstract load(): Promise<void>;
  protected abstract follow(update: TdUpdate): void;
}
