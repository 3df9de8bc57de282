import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { sameData } from "../../base/sameData.ts";
import type { TdAccount } from "../TdAccount.ts";
import type { TdUpdate } from "../TdUpdate.ts";
import { PendingChoices } from "./PendingChoices.ts";

interface Keeper<T> {
  load(): Promise<T>;
  /** Gets what was chosen. Who has to send more with it asks for that just before. */
  send(change: Partial<T>): Promise<unknown>;
  /** What an update says of them; undefined when it is about something else. */
  read?(update: TdUpdate): T | undefined;
  onRefused(error: unknown): void;
}

/**
 * Settings that Telegram keeps, one object for each account: pages only open it. They follow what other devices change.
 * What the user chooses shows at once, and returns to what holds when Telegram refuses it.
 */
export class KeptSettings<T extends object> extends ChangeNotifier {
  state: "loading" | "failed" | "known" = "loading";
  /** Why they couldn't be loaded. */
  error: unknown;
  private held: T | undefined;
  private updates = 0;
  /** The latest question whose answer is still news. */
  private question: object | undefined;
  private readonly choices: PendingChoices<T>;

  constructor(
    td: Pick<TdAccount, "preferences" | "resources" | "updates">,
    name: ConstructorParameters<typeof PendingChoices>[1],
    private readonly keeper: Keeper<T>,
  ) {
    super();
    this.choices = new PendingChoices<T>(td, name, (change) => this.send(change));
    this.choices.addListener(() => this.notifyListeners());
    td.resources.add(
      td.updates.listen((update) => {
        const told = keeper.read?.(update);
        if (!told) return;
        this.updates += 1;
        this.hold(told);
      }),
    );
  }

  /** As the user chose them, or else as they are; undefined until they are known. */
  get shown(): T | undefined {
    return this.held && { ...this.held, ...this.choices.value };
  }

  /** For each page that opens: not all that other devices change is told. */
  async load(): Promise<void> {
    const question = {};
    this.question = question;
    if (this.state === "failed") this.setState("loading");
    try {
      const loaded = await this.keeper.load();
      if (this.question === question) this.hold(loaded);
    } catch (error) {
      if (this.question !== question || this.held) return;
      this.error = error;
      this.setState("failed");
    }
  }

  /** Nothing is sent when that is what holds. */
  choose(change: Partial<T>): void {
    const { shown } = this;
    if (shown && sameData({ ...shown, ...change }, shown)) return;
    this.choices.choose(change).catch((error) => this.keeper.onRefused(error));
  }

  /** Sends what an earlier run couldn't. */
  async resume(): Promise<void> {
    await this.choices.resume().catch((error) => this.keeper.onRefused(error));
  }

  private async send(change: Partial<T>): Promise<void> {
    const { updates } = this;
    await this.keeper.send(change);
    // What Telegram told meanwhile is newer.
    if (updates !== this.updates) return;
    if (this.held) this.hold({ ...this.held, ...change });
    // An answer that is still on its way may be older.
    else if (this.question) void this.load();
  }

  private hold(settings: T): void {
    this.question = undefined;
    this.held = settings;
    this.setState("known");
  }

  private setState(state: typeof this.state): void {
    this.state = state;
    this.notifyListeners();
  }
}
