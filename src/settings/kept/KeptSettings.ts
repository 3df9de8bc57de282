import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { ChosenSettings } from "../../base/ChosenSettings.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { actionErrorNotice } from "../../l10n/actionErrorNotice.ts";
import type { TdAccount } from "../../tdlib/TdAccount.ts";
import type { TdUpdate } from "../../tdlib/TdUpdate.ts";

interface Keeper<T> {
  load(): Promise<T>;
  /** Gets all settings, as they shall be. */
  send(settings: T): Promise<unknown>;
  /** What an update says of them; undefined when it is about something else. */
  read?(update: TdUpdate): T | undefined;
}

/**
 * Settings that Telegram keeps. They follow what other devices change. What the user chooses shows at once, goes out
 * also when its page is closed meanwhile, and returns to what holds, with the reason, when Telegram refuses it.
 */
export class KeptSettings<T extends object> extends ChangeNotifier {
  state: "loading" | "failed" | "known" = "loading";
  /** Why they couldn't be loaded. */
  error: unknown;
  private settings: ChosenSettings<T> | undefined;
  private readonly following;

  constructor(
    td: Pick<TdAccount, "updates">,
    private readonly keeper: Keeper<T>,
  ) {
    super();
    this.following = td.updates.listen((update) => {
      const told = keeper.read?.(update);
      if (told) this.hold(told);
    });
    void this.ask();
  }

  override dispose(): void {
    this.following.dispose();
    super.dispose();
  }

  /** As the user chose them, or else as they are; undefined until they are known. */
  get shown(): T | undefined {
    return this.settings?.shown;
  }

  /** Tries again what failed. */
  async reload(): Promise<void> {
    if (this.state !== "failed") return;
    this.state = "loading";
    this.notifyListeners();
    await this.ask();
  }

  /** Nothing is sent when that is what holds. */
  choose(change: Partial<T>): void {
    this.settings?.choose(change);
  }

  private async ask(): Promise<void> {
    try {
      const loaded = await this.keeper.load();
      // An update that came meanwhile is newer.
      if (!this.settings) this.hold(loaded);
    } catch (error) {
      if (this.settings) return;
      this.error = error;
      this.state = "failed";
      this.notifyListeners();
    }
  }

  private hold(told: T): void {
    if (this.settings) this.settings.hold(told);
    else this.begin(told);
  }

  private begin(told: T): void {
    this.settings = new ChosenSettings<T>(
      told,
      (next) => this.keeper.send(next),
      (error) => showToast(actionErrorNotice(error)),
    );
    this.settings.addListener(() => this.notifyListeners());
    this.state = "known";
    this.notifyListeners();
  }
}
