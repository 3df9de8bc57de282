import { ChangeNotifier } from "../../../base/ChangeNotifier.ts";
import { debugLog } from "../../../base/debugLog.ts";
import { delay, whenAborted, withTimeout } from "../../../base/timing.ts";
import { hasLine } from "../../../tdlib/connection/hasLine.ts";
import type { Proxies } from "../../../tdlib/connection/Proxies.ts";
import type { ProxyConfig } from "../../../tdlib/connection/ProxyConfig.ts";
import type { TdClient } from "../../../tdlib/TdClient.ts";
import type { ProxyCatalog } from "../ProxyCatalog.ts";
import { type PingedProxy, pingInTurn } from "./pingInTurn.ts";

/** TDLib tells of a lost connection a moment late. */
const settleMs = 500;
const requestLimitMs = 8_000;
const connectLimitMs = 15_000;
/** Before the login there may be nothing for which TDLib would stay connected: then the ping counts. */
const loginConnectLimitMs = 5_000;
const mostTried = 3;
/** There isn't time for many that are silent, and of the user's own the oldest mostly are. */
const mostFirst = 10;

export type RescuePhase =
  /** Under way. */
  | { readonly kind: "fetching" | "pinging" | "enabling" | "waiting" }
  /** Over without a proxy: there was none, none answered, or none led to Telegram. */
  | { readonly kind: "empty" | "unreachable" | "failed" }
  | { readonly kind: "done"; readonly server: string; readonly ms: number };

export interface RescueServices {
  readonly client: Pick<TdClient, "connectionState" | "query">;
  readonly proxies: Proxies;
  readonly catalog: Pick<ProxyCatalog, "fetchOrCached">;
}

/** Finds a proxy through which Telegram can be reached, and turns it on. */
export class ProxyRescue extends ChangeNotifier {
  private static running: ProxyRescue | null = null;

  /** Two at a time would turn each other's proxies off: the later one ends the earlier. */
  static get isRunning(): boolean {
    return ProxyRescue.running !== null;
  }

  phase: RescuePhase = { kind: "fetching" };
  private readonly stopping = new AbortController();

  constructor(
    private readonly services: RescueServices,
    /** Not to be tried. */
    private readonly except?: ProxyConfig,
  ) {
    super();
  }

  /** True when a proxy leads to Telegram. A run that another one replaces ends with false. */
  async run(): Promise<boolean> {
    ProxyRescue.running?.dispose();
    ProxyRescue.running = this;
    const userChoice = this.services.proxies.takenOver.listen(() => this.dispose());
    try {
      this.enter(await this.search());
    } catch (error) {
      debugLog(`🌐 [Zelk] proxy rescue failed: ${error}`);
      this.enter({ kind: "failed" });
    } finally {
      userChoice.dispose();
      if (ProxyRescue.running === this) ProxyRescue.running = null;
    }
    return this.phase.kind === "done" && !this.isDisposed;
  }

  override dispose(): void {
    this.stopping.abort();
    if (ProxyRescue.running === this) ProxyRescue.running = null;
    super.dispose();
  }

  private async search(): Promise<RescuePhase> {
    const { proxies } = this.services;
    this.enter({ kind: "fetching" });
    const candidates = await this.findCandidates();
    if (candidates.length === 0) return { kind: "empty" };
    this.enter({ kind: "pinging" });
    const ping = (proxy: ProxyConfig) => proxies.ping(proxy);
    const found = await pingInTurn(candidates, ping, this.stopping.signal);
    if (found.length === 0) return { kind: "unreachable" };
    for (const { proxy, ms } of found.slice(0, mostTried)) {
      if (this.isDisposed) return this.phase;
      if (await this.connect({ proxy, ms })) return { kind: "done", server: proxy.server, ms };
    }
    return { kind: "failed" };
  }

  private async findCandidates(): Promise<readonly ProxyConfig[]> {
    const { proxies, catalog } = this.services;
    const offered = await catalog.fetchOrCached();
    const own = proxies.list.toReversed();
    const all = [...own.slice(0, mostFirst), ...offered, ...own.slice(mostFirst)].filter(
      (proxy) => !this.except?.equals(proxy),
    );
    // The time isn't enough for many that are silent: the next search begins with others.
    return [...new Map(all.map((proxy) => [JSON.stringify(proxy.tdProxy), proxy])).values()].sort(
      (one, other) => proxies.silenceOf(one) - proxies.silenceOf(other),
    );
  }

  private connect({ proxy }: PingedProxy): Promise<boolean> {
    this.enter({ kind: "enabling" });
    const givenUp = whenAborted(this.stopping.signal).then(() => false);
    return this.services.proxies.try(proxy, () => Promise.race([this.waitForTelegram(), givenUp]));
  }

  private async waitForTelegram(): Promise<boolean> {
    const { client } = this.services;
    this.enter({ kind: "waiting" });
    const isSignedIn = await hasAccount(client);
    const end = performance.now() + (isSignedIn ? connectLimitMs : loginConnectLimitMs);
    do {
      await delay(settleMs);
      if (hasLine(client.connectionState())) return true;
    } while (performance.now() < end && !this.isDisposed);
    return !isSignedIn;
  }

  private enter(phase: RescuePhase): void {
    this.phase = phase;
    this.notifyListeners();
  }
}

async function hasAccount(client: RescueServices["client"]): Promise<boolean> {
  const asked = withTimeout(client.query({ "@type": "getAuthorizationState" }), requestLimitMs);
  return (await asked.catch(() => null))?.["@type"] === "authorizationStateReady";
}
