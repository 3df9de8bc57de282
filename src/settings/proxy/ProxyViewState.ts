import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { reportError } from "../../base/reportError.ts";
import { showToast } from "../../components/overlay/showToast.ts";
import { ProxyConfig } from "../../tdlib/connection/ProxyConfig.ts";
import type { ProxyCatalog } from "./ProxyCatalog.ts";
import {
  type ListedProxy,
  listProxies,
  type ProxyClient,
  pingProxy,
  turnOffProxy,
  turnOnProxy,
} from "./proxyRequests.ts";
import { ProxyRescue } from "./rescue/ProxyRescue.ts";

const pingsAtOnce = 4;

/** Milliseconds, or null for a proxy that gave no answer. */
export type Ping = number | null | "pinging";

interface ProxyViewServices {
  readonly client: ProxyClient;
  readonly catalog: Pick<ProxyCatalog, "cached" | "fetch" | "isAvailable">;
}

/** The proxies to choose from: the user's own, and those that the product offers. */
export class ProxyViewState extends ChangeNotifier {
  own: readonly ListedProxy[] = [];
  offered: readonly ProxyConfig[] = [];
  isLoading = true;
  offerState: "none" | "loading" | "failed" | "ready" = "none";
  /** The key of the proxy that is being turned on, or "" while all are being turned off. */
  choosing: string | null = null;
  /** Another number after each change. */
  revision = 0;
  /** TDLib told which proxies it has. */
  private isKnown = false;
  private readonly pings = new Map<string, Ping>();

  constructor(
    private readonly services: ProxyViewServices,
    private readonly fromLogin: boolean,
  ) {
    super();
  }

  static keyOf(proxy: ProxyConfig): string {
    return JSON.stringify(proxy.tdProxy);
  }

  override notifyListeners(): void {
    this.revision += 1;
    super.notifyListeners();
  }

  async load(): Promise<void> {
    await this.reload();
    void this.loadOffers();
    await this.ping(this.own.map(({ proxy }) => proxy));
  }

  async loadOffers(): Promise<void> {
    const { catalog } = this.services;
    if (!catalog.isAvailable) return;
    this.offered = catalog.cached;
    this.offerState = "loading";
    this.notifyListeners();
    try {
      this.offered = await catalog.fetch();
      this.offerState = "ready";
    } catch {
      this.offerState = this.offered.length > 0 ? "ready" : "failed";
    }
    this.notifyListeners();
    await this.ping(this.offers);
  }

  /** Offered proxies that the user doesn't have yet. */
  get offers(): readonly ProxyConfig[] {
    return this.offered.filter((offer) => !this.own.some(({ proxy }) => proxy.matchesTdProxy(offer.tdProxy)));
  }

  get isOff(): boolean {
    return this.isKnown && !this.own.some(({ isEnabled }) => isEnabled);
  }

  pingOf(proxy: ProxyConfig): Ping | undefined {
    return this.pings.get(ProxyViewState.keyOf(proxy));
  }

  pingAgain(): Promise<void> {
    return this.ping([...this.own.map(({ proxy }) => proxy), ...this.offers]);
  }

  async turnOn(proxy: ProxyConfig): Promise<void> {
    const { client } = this.services;
    await this.choose(ProxyViewState.keyOf(proxy), () => turnOnProxy(client, proxy, this.fromLogin));
  }

  async turnOff(): Promise<void> {
    await this.choose("", () => turnOffProxy(this.services.client));
  }

  /** The list may have changed elsewhere. */
  async reload(): Promise<void> {
    const [answer, saved] = await Promise.all([
      listProxies(this.services.client).catch(() => null),
      ProxyConfig.load(),
    ]);
    const listed = answer ?? [];
    this.isKnown = answer !== null;
    // An account that isn't open yet knows nothing of the saved proxy.
    const isMissing = saved.isUsable && !listed.some(({ proxy }) => saved.matchesTdProxy(proxy.tdProxy));
    this.own = isMissing ? [{ id: 0, isEnabled: false, proxy: saved }, ...listed] : listed;
    this.isLoading = false;
    this.notifyListeners();
  }

  private async choose(key: string, act: () => Promise<void>): Promise<void> {
    if (this.choosing !== null) return;
    ProxyRescue.stop();
    this.choosing = key;
    this.notifyListeners();
    try {
      await act();
    } catch (error) {
      reportError(error);
      showToast("proxyAddFailed");
    }
    this.choosing = null;
    await this.reload();
  }

  private async ping(proxies: readonly ProxyConfig[]): Promise<void> {
    const waiting = proxies.filter((proxy) => this.pingOf(proxy) !== "pinging");
    for (const proxy of waiting) this.pings.set(ProxyViewState.keyOf(proxy), "pinging");
    this.notifyListeners();
    const work = async () => {
      for (let proxy = waiting.shift(); proxy && !this.isDisposed; proxy = waiting.shift()) {
        this.pings.set(ProxyViewState.keyOf(proxy), await pingProxy(this.services.client, proxy));
        this.notifyListeners();
      }
    };
    await Promise.all(Array.from({ length: pingsAtOnce }, work));
  }
}
