import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { TdClient } from "../../tdlib/TdClient.ts";

/** A store that loads the active account's things once somebody asks for them, until it is reset. */
export abstract class LazyAccountStore extends ChangeNotifier {
  loadStarted = false;
  private generation = 0;

  loadIfNeeded(): void {
    if (this.loadStarted) return;
    this.loadStarted = true;
    void this.load(this.untilReset());
  }

  /** Forgets everything: another account is active. */
  reset(): void {
    this.generation += 1;
    this.loadStarted = false;
    this.clear();
    this.notifyListeners();
  }

  protected abstract load(isCurrent: () => boolean): Promise<void>;
  protected abstract clear(): void;

  /** Tells whether an answer still belongs here, also when the user went to another account and came back. */
  protected untilReset(): () => boolean {
    const { generation } = this;
    const { activeSlot } = TdClient.shared;
    return () => generation === this.generation && activeSlot === TdClient.shared.activeSlot;
  }
}
