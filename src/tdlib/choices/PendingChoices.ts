import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { sameData } from "../../base/sameData.ts";
import { readStored } from "../../platform/readStored.ts";
import { remember } from "../../platform/remember.ts";
import { whenSaved } from "../../platform/whenSaved.ts";
import type { TdAccount } from "../TdAccount.ts";
import { TdLostError } from "../TdLostError.ts";
import { allTold } from "./allTold.ts";
import { type ChoiceKind, choiceReaders } from "./choiceReaders.ts";

/** The kind, and what it is about, such as a chat's id. */
export type ChoiceName = ChoiceKind | `${ChoiceKind}/${string}`;

const prefix = "choice.";

/**
 * What the user chose and Telegram doesn't have yet. It belongs to the account: it outlives the page on which it was
 * chosen, and the program, whose next run sends it. One request follows the other, so that no late answer brings an
 * older choice back; what is chosen meanwhile goes out together. Nothing goes out before TDLib knows what others changed.
 */
export class PendingChoices<T extends object> extends ChangeNotifier {
  private chosen: Partial<T>;
  private underWay: Promise<void> | undefined;
  private isNextWaiting = false;

  constructor(
    private readonly td: Pick<TdAccount, "preferences" | "whenUpToDate">,
    private readonly name: ChoiceName,
    /** Gets only what was chosen: all else stays as it is by then. */
    private readonly tell: (change: Partial<T>) => Promise<unknown>,
    /** TDLib acts by it at once, also without a line, and sends it without anything else. */
    private readonly isKeptByTdlib = false,
  ) {
    super();
    const [kind] = name.split("/") as [ChoiceKind];
    this.chosen = (readStored(td.preferences, prefix + name, choiceReaders[kind]) ?? {}) as Partial<T>;
  }

  /**
   * Everything of the account that waits for Telegram: each kind with what it is about. What only a newer version knows
   * waits for that.
   */
  static namesIn(td: Pick<TdAccount, "preferences">): [ChoiceKind, ...string[]][] {
    const keys = td.preferences.keys().filter((key) => key.startsWith(prefix));
    const names = keys.map((key) => key.slice(prefix.length).split("/") as [ChoiceKind, ...string[]]);
    return names.filter(([kind]) => Object.hasOwn(choiceReaders, kind));
  }

  /** To be shown instead of what Telegram told. */
  get value(): Partial<T> {
    return this.chosen;
  }

  /** Fails when Telegram refuses. Of several choices that go out together, the first one hears of it. */
  choose(change: Partial<T>): Promise<void> {
    this.keep({ ...this.chosen, ...change });
    return this.resume();
  }

  /** Sends what waits. */
  async resume(): Promise<void> {
    if (this.isNextWaiting) return;
    if (this.underWay) {
      this.isNextWaiting = true;
      await this.underWay;
      this.isNextWaiting = false;
    }
    if (Object.keys(this.chosen).length === 0) return;
    const telling = this.tellChosen();
    this.underWay = telling.catch(() => {});
    await telling;
  }

  private async tellChosen(): Promise<void> {
    let told: Partial<T> = {};
    const isSettled = (key: string) => sameData(this.chosen[key as keyof T], told[key as keyof T]);
    try {
      if (!this.isKeptByTdlib) await this.td.whenUpToDate();
      told = this.chosen;
      // The next run would repeat what the disk has: an older choice.
      await whenSaved(this.td.preferences);
      await allTold([this.tell(told)]);
      this.forget(isSettled);
    } catch (error) {
      // The next run tries again, unless the account was logged out.
      if (error instanceof TdLostError || !this.td.preferences.containsKey(prefix + this.name)) return;
      const isWanted = Object.keys(told).some(isSettled);
      this.forget(isSettled);
      if (isWanted) throw error;
    } finally {
      this.underWay = undefined;
    }
  }

  private forget(isDone: (key: string) => boolean): void {
    const left = Object.entries(this.chosen).filter(([key]) => !isDone(key));
    this.keep(Object.fromEntries(left) as Partial<T>);
  }

  private keep(chosen: Partial<T>): void {
    this.chosen = chosen;
    const text = Object.keys(chosen).length > 0 ? JSON.stringify(chosen) : undefined;
    remember(this.td.preferences, prefix + this.name, text);
    this.notifyListeners();
  }
}
