import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { Reader } from "../../base/Reader.ts";
import { sameData } from "../../base/sameData.ts";
import { readStored } from "../../platform/readStored.ts";
import { remember } from "../../platform/remember.ts";
import type { TdAccount } from "../TdAccount.ts";
import { TdError } from "../TdError.ts";
import type { TdUpdate } from "../TdUpdate.ts";
import { changedElsewhere } from "./changedElsewhere.ts";
import { orDone } from "./orDone.ts";
import { type ChoiceName, PendingChoices } from "./PendingChoices.ts";

export interface SettingsKeeper<T> {
  load(): Promise<T>;
  /** Has TDLib ask Telegram for what `load` gives, where it isn't told every change. */
  renew?(): Promise<unknown>;
  /** Gets what was chosen, and everything as it is to be. */
  send(change: Partial<T>, whole: T): Promise<unknown>;
  /** What an update says of them; undefined when it is about something else. */
  read?(update: TdUpdate): T | undefined;
  onRefused(error: unknown): void;
  /** For a choice that takes some work: it is there when the user comes back to it. */
  keepRefused?(change: Partial<T>): void;
  /** Telegram makes something else of it, such as a photo of a file. So what was sent isn't known again there. */
  readonly isTransformed?: boolean;
}

/** Of each setting what it was when the user chose, and what they had sent since. */
type Earlier<T> = { readonly [K in keyof T]?: readonly unknown[] };

const earlierPrefix = "beforeChoice.";
const readEarlier = Reader.record(Reader.list((value) => value));

/**
 * Settings that Telegram keeps, one object for each account: pages only open it. They follow what other devices change.
 * What the user chooses shows at once, and returns to what holds when Telegram refuses it, or when somebody else changed
 * the same setting before it could be sent.
 */
export class KeptSettings<T extends object> extends ChangeNotifier {
  state: "loading" | "failed" | "loaded" = "loading";
  /** Why they couldn't be loaded. */
  error: unknown;
  private held: T | undefined;
  private updates = 0;
  /** The latest question whose answer is still news. */
  private question: object | undefined;
  private readonly choices: PendingChoices<T>;
  private earlier: Earlier<T>;
  private lastSent: Partial<T> = {};

  constructor(
    protected readonly td: Pick<
      TdAccount,
      "clientId" | "preferences" | "resources" | "updates" | "whenUpToDate"
    >,
    protected readonly name: ChoiceName,
    private readonly keeper: SettingsKeeper<T>,
  ) {
    super();
    this.earlier = (readStored(td.preferences, earlierPrefix + name, readEarlier) ?? {}) as Earlier<T>;
    this.choices = new PendingChoices<T>(td, name, (change) => this.send(change));
    this.choices.addListener(() => {
      if (!this.isWaiting) this.keepEarlier({});
      this.notifyListeners();
    });
    td.resources.add(
      td.updates.listen((update) => {
        const told = keeper.read?.(update);
        if (!told) return;
        this.updates += 1;
        this.take(told);
      }),
    );
  }

  /** As the user chose them, or else as they are; undefined until they are known. */
  get shown(): T | undefined {
    return this.held && { ...this.held, ...this.choices.value };
  }

  /** Telegram doesn't have yet what the user chose. */
  get isWaiting(): boolean {
    return Object.keys(this.choices.value).length > 0;
  }

  /** For each page that opens: not all that other devices change is told. */
  async load(): Promise<void> {
    const question = {};
    this.question = question;
    if (this.state === "failed") this.setState("loading");
    try {
      const loaded = await this.keeper.load();
      if (this.question === question) this.take(loaded);
    } catch (error) {
      if (this.question !== question || this.held) return;
      this.error = error;
      this.setState("failed");
    }
  }

  /** Nothing is sent when that is what holds. What the user saw may be older, if choosing took them a while. */
  choose(change: Partial<T>, seen: readonly T[] = this.held ? [this.held] : []): void {
    const { shown } = this;
    if (shown && isIn(shown, change)) return;
    const chosenAnew = keysOf(change).filter((key) => seen.length > 0 && !(key in this.choices.value));
    this.keepEarlier({ ...this.earlier, ...mapKeys(chosenAnew, (key) => seen.map((one) => one[key])) });
    void this.follow(this.choices.choose(change));
  }

  /**
   * For a page or dialog on which the user takes their time: gives what they are to call when they are done. Whoever
   * changed nothing there leaves what somebody else made of it meanwhile.
   */
  beginChange(seen = this.seen): (change: Partial<T>) => void {
    const last = seen?.at(-1);
    return (change) => {
      if (!last || !isIn(last, change)) this.choose(change, seen);
    };
  }

  /** What holds, then what the user made of it; undefined until it is known. */
  get seen(): readonly T[] | undefined {
    return this.held && this.shown && [this.held, this.shown];
  }

  /** Sends what an earlier run couldn't. */
  async resume(): Promise<void> {
    await this.follow(this.choices.resume());
  }

  private async follow(telling: Promise<void>): Promise<void> {
    await telling.catch((error) => this.refuse(error, this.lastSent));
  }

  /** The change wasn't taken. */
  protected refuse(error: unknown, change: Partial<T>): void {
    this.keeper.keepRefused?.(change);
    this.keeper.onRefused(error);
  }

  private async send(change: Partial<T>): Promise<void> {
    this.lastSent = change;
    const present = await this.loadAnew();
    const news = keysOf(change).filter((key) => !sameData(change[key], present[key]));
    const isEarlier = (key: keyof T, value: unknown) =>
      this.earlier[key]?.some((one) => sameData(one, value));
    // Who chose before anything was loaded saw nothing that others could have changed.
    const due = news.filter((key) => !this.earlier[key] || isEarlier(key, present[key]));
    if (due.length > 0) await this.sendOver(present, mapKeys(due, (key) => change[key]) as Partial<T>);
    else this.take(present);
    const isOwn = (key: keyof T) => this.keeper.isTransformed && isEarlier(key, change[key]);
    if (news.some((key) => !due.includes(key) && !isOwn(key)))
      throw new TdError(409, changedElsewhere, this.td.clientId);
  }

  private async loadAnew(): Promise<T> {
    await this.keeper.renew?.();
    return this.keeper.load();
  }

  private async sendOver(present: T, change: Partial<T>): Promise<void> {
    const { updates, earlier } = this;
    const sent = mapKeys(keysOf(change), (key) => [...(earlier[key] ?? [present[key]]), change[key]]);
    this.keepEarlier({ ...earlier, ...sent });
    const whole = { ...present, ...change };
    await orDone(this.keeper.send(change, whole), async () => isIn(await this.loadAnew(), change));
    // What Telegram told meanwhile is newer.
    if (updates === this.updates) this.take(whole);
  }

  private keepEarlier(earlier: Earlier<T>): void {
    this.earlier = earlier;
    const text = Object.keys(earlier).length > 0 ? JSON.stringify(earlier) : undefined;
    remember(this.td.preferences, earlierPrefix + this.name, text);
  }

  private take(settings: T): void {
    this.question = undefined;
    this.held = settings;
    this.setState("loaded");
  }

  private setState(state: typeof this.state): void {
    this.state = state;
    this.notifyListeners();
  }
}

const isIn = <T extends object>(settings: T, change: Partial<T>) =>
  sameData({ ...settings, ...change }, settings);

const keysOf = <T extends object>(object: T) => Object.keys(object) as (keyof T)[];

const mapKeys = <K extends PropertyKey, V>(keys: readonly K[], toValue: (key: K) => V) =>
  Object.fromEntries(keys.map((key) => [key, toValue(key)])) as { [key in K]: V };
