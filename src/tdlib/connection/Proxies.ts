import type * as td from "../../../protocol/generated/td.ts";
import { Broadcast, type BroadcastView } from "../../base/Broadcast.ts";
import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { debugLog } from "../../base/debugLog.ts";
import { presentTime } from "../../base/presentTime.ts";
import { Reader } from "../../base/Reader.ts";
import { reportError } from "../../base/reportError.ts";
import { TimeoutError, withTimeout } from "../../base/timing.ts";
import type { Preferences } from "../../platform/Preferences.ts";
import { readStored } from "../../platform/readStored.ts";
import type { TdAccount } from "../TdAccount.ts";
import type { TdClient } from "../TdClient.ts";
import { TdJson } from "../TdJson.ts";
import { alignProxies } from "./alignProxies.ts";
import { ProxyConfig } from "./ProxyConfig.ts";

const listKey = "zelk.proxy.list";
const foundKey = "zelk.proxy.found";
/** A proxy that the program found goes after so long without an answer. */
const deadMs = 21 * 24 * 3_600_000;
const requestLimitMs = 8_000;
const pingLimitMs = 12_000;

interface Trial {
  readonly proxy: ProxyConfig;
}

/**
 * The user's proxies, and the one that every account goes through. TDLib has a list for each account: they are all
 * brought in line with this one, and nobody else changes them. Until a proxy is first chosen they are left alone.
 */
export class Proxies extends ChangeNotifier {
  private entries: readonly ProxyConfig[];
  /** Those that only another version knows. */
  private readonly foreign: readonly string[];
  private choice: ProxyConfig | null;
  /** In force instead of the choice, and never stored. */
  private trial: Trial | null = null;
  private isConfigured: boolean;
  private readonly taken = new Broadcast<void>();
  private choiceCount = 0;

  /** Another number after each change. */
  private revision = 0;
  /** Those that the program added by itself, and when each was last alive. */
  private readonly found: Map<string, number>;
  /** When each was last asked in vain, in this run. */
  private readonly silent = new Map<string, number>();
  private saving: Promise<unknown> = Promise.resolve();
  private readonly aligning = new Map<TdAccount, Promise<void>>();

  /** Earlier versions left the list to TDLib: this one is whole once every account's was read. */
  private isWhole: boolean;
  private readonly readAccounts = new WeakSet<TdAccount>();
  private removed: readonly ProxyConfig[] = [];

  constructor(
    private readonly client: Pick<TdClient, "accountOpened" | "activeAccount" | "openAccounts">,
    private readonly preferences: Preferences,
  ) {
    super();
    const saved = ProxyConfig.load(preferences);
    const stored = preferences.getStringList(listKey);
    this.isConfigured = saved.configured;
    this.isWhole = stored !== undefined;
    this.choice = saved.isUsable ? saved : null;
    this.entries = (stored ?? []).flatMap((text) => ProxyConfig.fromStored(text) ?? []);
    this.foreign = (stored ?? []).filter((text) => !ProxyConfig.fromStored(text));
    if (this.choice) this.entries = this.listWith(this.choice);
    this.found = new Map(
      Object.entries(readStored(preferences, foundKey, Reader.record(Reader.number)) ?? {}),
    );
    for (const account of client.openAccounts) this.takeUp(account);
    client.accountOpened.listen((account) => this.takeUp(account));
  }

  get list(): readonly ProxyConfig[] {
    return this.entries;
  }

  /** What the user chose; null for no proxy. */
  get chosen(): ProxyConfig | null {
    return this.choice;
  }

  /** The chosen one, or one that is being tried. */
  get inForce(): ProxyConfig | null {
    return this.trial?.proxy ?? this.choice;
  }

  /** The user takes the proxies in hand: whoever looks for one by itself has to stop. */
  get takenOver(): BroadcastView<void> {
    return this.taken;
  }

  /** Every account goes through the proxy from now on. Fails when TDLib refuses it: then all is as before. */
  async use(proxy: ProxyConfig | null): Promise<void> {
    this.takeOver();
    this.choiceCount += 1;
    const count = this.choiceCount;
    if (proxy && !this.has(proxy)) await this.check(proxy);
    if (proxy) this.entries = this.listWith(proxy);
    // Another one may have been chosen meanwhile.
    if (count === this.choiceCount) {
      this.noteAlive(this.choice);
      this.choice = proxy;
    }
    // From now on it is the user's own.
    if (proxy) this.found.delete(asText(proxy));
    await this.apply();
  }

  /** The changed proxy stays as the old one was, on or off. Fails when TDLib refuses it: then the old one stays. */
  async replace(old: ProxyConfig, changed: ProxyConfig): Promise<void> {
    this.takeOver();
    if (old.equals(changed)) return;
    await this.check(changed);
    if (!this.has(old)) return;
    const others = this.entries.filter((entry) => !entry.equals(changed));
    this.entries = others.map((entry) => (entry.equals(old) ? changed : entry));
    if (this.choice?.equals(old)) this.choice = changed;
    this.removed = [...this.removed, old];
    this.found.delete(asText(old));
    await this.apply();
  }

  async remove(proxy: ProxyConfig): Promise<void> {
    this.takeOver();
    this.forget(proxy);
    await this.apply();
  }

  /**
   * Goes through the proxy while `works` finds out whether it leads anywhere, and stays with it if so. Else all is
   * as before, also when the program ends on the way.
   */
  async try(proxy: ProxyConfig, works: () => Promise<boolean>): Promise<boolean> {
    const trial = { proxy };
    const isUnderWay = () => this.trial === trial;
    this.trial = trial;
    this.apply().catch(reportError);
    try {
      await withTimeout(this.whenAligned(), requestLimitMs).catch(() => {});
      if (!isUnderWay() || !(await works()) || !isUnderWay()) return false;
      if (!this.has(proxy)) this.found.set(asText(proxy), 0);
      this.entries = this.listWith(proxy);
      for (const living of [this.choice, proxy]) this.noteAlive(living);
      this.choice = proxy;
      this.forgetDead();
      return true;
    } finally {
      if (isUnderWay()) {
        this.trial = null;
        await this.apply();
      }
    }
  }

  /** How many milliseconds Telegram's answer takes through the proxy; null when there is none. */
  async ping(proxy: ProxyConfig): Promise<number | null> {
    const request = this.client.activeAccount.query({ "@type": "pingProxy", proxy: proxy.tdProxy });
    const reply = await withTimeout(request, pingLimitMs).catch(() => null);
    if (reply) this.noteAlive(proxy);
    else this.silent.set(asText(proxy), performance.now());
    return reply && Math.max(1, Math.round(reply.seconds * 1000));
  }

  /** A larger number for who was asked in vain later; 0 for who may be alive. */
  silenceOf(proxy: ProxyConfig): number {
    return this.silent.get(asText(proxy)) ?? 0;
  }

  private noteAlive(proxy: ProxyConfig | null): void {
    const key = proxy && asText(proxy);
    if (key === null) return;
    this.silent.delete(key);
    if (this.found.has(key)) this.found.set(key, presentTime());
  }

  private forgetDead(): void {
    const isDead = (key: string) =>
      this.silent.has(key) && (this.found.get(key) ?? Number.POSITIVE_INFINITY) < presentTime() - deadMs;
    for (const proxy of this.entries) if (isDead(asText(proxy))) this.forget(proxy);
  }

  private has(proxy: ProxyConfig): boolean {
    return this.entries.some((entry) => entry.equals(proxy));
  }

  private listWith(proxy: ProxyConfig): readonly ProxyConfig[] {
    return this.has(proxy) ? this.entries : [...this.entries, proxy];
  }

  private forget(proxy: ProxyConfig): void {
    this.entries = this.entries.filter((entry) => !entry.equals(proxy));
    if (this.choice?.equals(proxy)) this.choice = null;
    if (this.trial?.proxy.equals(proxy)) this.trial = null;
    this.removed = [...this.removed, proxy];
    this.found.delete(asText(proxy));
  }

  private takeOver(): void {
    this.taken.add();
    if (!this.trial) return;
    this.trial = null;
    this.apply().catch(reportError);
  }

  /** What TDLib refuses must not get into the list. */
  private async check(proxy: ProxyConfig): Promise<void> {
    const request = { "@type": "addProxy", proxy: proxy.tdProxy, enable: false } as const;
    try {
      await withTimeout(this.client.activeAccount.query(request), requestLimitMs);
    } catch (error) {
      // An account that isn't open yet says nothing. It gets the proxy when it is.
      if (!(error instanceof TimeoutError)) throw error;
    }
  }

  /** Resolves when the new state is on the disk. The accounts follow as fast as each can. */
  private async apply(): Promise<void> {
    this.revision += 1;
    this.isConfigured = true;
    const saved = Promise.all([
      ProxyConfig.save(this.savedForm, this.preferences),
      this.isWhole && this.preferences.set(listKey, [...this.entries.map(asText), ...this.foreign]),
      this.preferences.set(foundKey, JSON.stringify(Object.fromEntries(this.found))),
    ]);
    this.saving = saved.catch(() => {});
    for (const account of this.client.openAccounts) this.align(account);
    this.notifyListeners();
    await saved;
  }

  /** The choice; without one, the last one that there was, turned off. Nothing is kept of a deleted proxy. */
  private get savedForm(): ProxyConfig {
    const last = this.choice ?? ProxyConfig.load(this.preferences);
    return this.has(last) ? last.copyWith({ enabled: this.choice !== null }) : new ProxyConfig();
  }

  private whenAligned(): Promise<void> {
    return this.aligning.get(this.client.activeAccount) ?? Promise.resolve();
  }

  /** TDLib connects as soon as it has opened an account. What it was told before holds from the first connection on. */
  private takeUp(account: TdAccount): void {
    if (this.choice) void account.ask({ "@type": "addProxy", proxy: this.choice.tdProxy, enable: true });
    this.align(account);
  }

  private align(account: TdAccount): void {
    if (this.isConfigured && !this.aligning.has(account))
      this.aligning.set(account, this.alignUntilEqual(account));
  }

  /** What changes on the way is taken up at the end, so that the latest state always wins. */
  private async alignUntilEqual(account: TdAccount): Promise<void> {
    let revision: number;
    do {
      revision = this.revision;
      try {
        await this.alignOnce(account, () => revision === this.revision);
      } catch (error) {
        debugLog(`🌐 [Zelk] proxies of account ${account.slot} stay as they are: ${error}`);
      }
    } while (revision !== this.revision);
    this.aligning.delete(account);
  }

  private async alignOnce(account: TdAccount, isCurrent: () => boolean): Promise<void> {
    const { proxies } = await account.query({ "@type": "getProxies" });
    if (!this.isWhole) this.takeIn(account, proxies);
    // Else a crash would leave a proxy in force of which the next start knows nothing.
    await this.saving;
    const refused = await alignProxies(account, proxies, this, isCurrent);
    if (!refused) return;
    this.forget(refused);
    this.apply().catch(reportError);
  }

  /** No account's proxy may be deleted before this. */
  private takeIn(account: TdAccount, listed: readonly td.addedProxy[]): void {
    if (this.readAccounts.has(account)) return;
    this.readAccounts.add(account);
    for (const { proxy } of listed) {
      const old = ProxyConfig.fromTdProxy(proxy);
      if (!this.removed.some((other) => other.equals(old))) this.entries = this.listWith(old);
    }
    this.isWhole = this.client.openAccounts.every((other) => this.readAccounts.has(other));
    this.apply().catch(reportError);
  }
}

function asText(proxy: ProxyConfig): string {
  return TdJson.encode(proxy.tdProxy);
}
