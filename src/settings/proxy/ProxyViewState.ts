import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { DisposableStore } from "../../base/Disposable.ts";
import { showFailure } from "../../components/overlay/showFailure.ts";
import type { Proxies } from "../../tdlib/connection/Proxies.ts";
import type { ProxyConfig } from "../../tdlib/connection/ProxyConfig.ts";
import type { ProxyCatalog } from "./ProxyCatalog.ts";

const pingsAtOnce = 4;

/** Milliseconds, or null for a proxy that gave no answer. */
export type Ping = number | null | "pinging";

interface ProxyViewServices {
  readonly proxies: Proxies;
  readonly catalog: Pick<ProxyCatalog, "cached" | "fetch" | "isAvailable">;
}

/** The proxies to choose from: the user's own, and those that the product offers. */
export class ProxyViewState extends ChangeNotifier {
  offered: readonly ProxyConfig[] = [];
  offerState: "none" | "loading" | "failed" | "ready" = "none";
  /** Another number after each change. */
  revision = 0;
  /** What the user tapped last, until it is in force; "" for no proxy. */
  private choosing: string | null = null;
  private readonly pings = new Map<string, Ping>();
  private readonly connections = new DisposableStore();

  constructor(private readonly services: ProxyViewServices) {
    super();
  }

  static keyOf(proxy: ProxyConfig | null): string {
    return proxy ? JSON.stringify(proxy.tdProxy) : "";
  }

  override notifyListeners(): void {
    this.revision += 1;
    super.notifyListeners();
  }

  /** Follows the user's proxies until it is disposed. */
  connect(): void {
    const follow = () => {
      this.notifyListeners();
      void this.ping(this.own.filter((proxy) => this.pingOf(proxy) === undefined));
    };
    this.connections.add(this.services.proxies.addListener(follow));
    follow();
    void this.loadOffers();
  }

  override dispose(): void {
    this.connections.dispose();
    super.dispose();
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

  get own(): readonly ProxyConfig[] {
    return this.services.proxies.list;
  }

  /** Offered proxies that the user doesn't have yet. */
  get offers(): readonly ProxyConfig[] {
    return this.offered.filter((offer) => !this.own.some((proxy) => proxy.equals(offer)));
  }

  /** Null for no proxy. */
  isChosen(proxy: ProxyConfig | null): boolean {
    const { chosen } = this.services.proxies;
    return proxy && chosen ? proxy.equals(chosen) : proxy === chosen;
  }

  /** It is being turned on, or tried by the program itself. */
  isBusy(proxy: ProxyConfig | null): boolean {
    if (this.choosing !== null) return this.choosing === ProxyViewState.keyOf(proxy);
    return proxy !== null && this.isInForce(proxy) && !this.isChosen(proxy);
  }

  isInForce(proxy: ProxyConfig): boolean {
    return this.services.proxies.inForce?.equals(proxy) ?? false;
  }

  pingOf(proxy: ProxyConfig): Ping | undefined {
    return this.pings.get(ProxyViewState.keyOf(proxy));
  }

  pingAgain(): Promise<void> {
    return this.ping([...this.own, ...this.offers]);
  }

  /** The last choice counts, however fast they follow each other. */
  async choose(proxy: ProxyConfig | null): Promise<void> {
    const key = ProxyViewState.keyOf(proxy);
    this.choosing = key;
    this.notifyListeners();
    try {
      await this.services.proxies.use(proxy);
    } catch (error) {
      showFailure(error, "proxyAddFailed");
    }
    if (this.choosing === key) this.choosing = null;
    this.notifyListeners();
  }

  private async ping(proxies: readonly ProxyConfig[]): Promise<void> {
    const waiting = proxies.filter((proxy) => this.pingOf(proxy) !== "pinging");
    if (waiting.length === 0) return;
    for (const proxy of waiting) this.pings.set(ProxyViewState.keyOf(proxy), "pinging");
    this.notifyListeners();
    const work = async () => {
      for (let proxy = waiting.shift(); proxy && !this.isDisposed; proxy = waiting.shift()) {
        this.pings.set(ProxyViewState.keyOf(proxy), await this.services.proxies.ping(proxy));
        this.notifyListeners();
      }
    };
    await Promise.all(Array.from({ length: pingsAtOnce }, work));
  }
}
