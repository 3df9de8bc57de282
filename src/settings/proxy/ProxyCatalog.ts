import { debugLog } from "../../base/debugLog.ts";
import type { Platform } from "../../platform/Platform.ts";
import { PrefsMigration } from "../../platform/PrefsMigration.ts";
import { remember } from "../../platform/remember.ts";
import type { ProxyConfig, ProxyKind } from "../../tdlib/connection/ProxyConfig.ts";
import { parseProxy } from "../../tdlib/connection/parseProxy.ts";
import { parseProxyLink } from "../../tdlib/connection/parseProxyLink.ts";

const documentKey = "zelk.proxy.catalog.json";
const timeKey = "zelk.proxy.catalog.at";
const requestLimitMs = 10_000;
const largestDocument = 1024 * 1024;
const mostProxies = 100;

/** Proxies that the product offers, from whichever of its addresses answers first. */
export class ProxyCatalog {
  constructor(private readonly services: Pick<Platform, "http" | "preferences" | "settings">) {}

  private get addresses(): readonly string[] {
    return this.services.settings.proxyCatalogUrls.split(/\s+/).filter((address) => address !== "");
  }

  /** Whether this build has any. */
  get isAvailable(): boolean {
    return this.addresses.length > 0;
  }

  /** What the last answer held; it serves while there is no new one. */
  get cached(): readonly ProxyConfig[] {
    const document = PrefsMigration.getString(this.services.preferences, documentKey);
    return this.isAvailable && document ? parseCatalog(document) : [];
  }

  /** Asks all addresses at once; the first answer with a proxy counts. Fails when there is none. */
  async fetch(): Promise<readonly ProxyConfig[]> {
    const { preferences } = this.services;
    try {
      const { document, proxies } = await Promise.any(this.addresses.map((address) => this.ask(address)));
      remember(preferences, documentKey, document);
      remember(preferences, timeKey, String(Date.now()));
      return proxies;
    } catch (error) {
      const reasons = error instanceof AggregateError ? error.errors : [error];
      debugLog(`🌐 [Zelk] proxy catalogue failed: ${reasons.join("; ")}`);
      throw new Error("No proxy catalogue answered", { cause: error });
    }
  }

  /** The newest that can be had. Never fails. */
  async fetchOrCached(): Promise<readonly ProxyConfig[]> {
    return this.isAvailable ? this.fetch().catch(() => this.cached) : [];
  }

  private async ask(url: string) {
    const document = await this.services.http.text({
      door: "proxyLists",
      url,
      headers: { accept: "application/json" },
      timeoutMs: requestLimitMs,
      maxBytes: largestDocument,
    });
    const proxies = parseCatalog(document);
    if (proxies.length === 0) throw new Error("no proxies");
    return { document, proxies };
  }
}

/** Proxies may be written as links or field by field; what makes none is left out. */
export function parseCatalog(document: string): readonly ProxyConfig[] {
  let list: unknown;
  try {
    list = (JSON.parse(document) as { proxies?: unknown } | null)?.proxies;
  } catch {
    return [];
  }
  if (!Array.isArray(list)) return [];
  const proxies = new Map<string, ProxyConfig>();
  for (const entry of list as unknown[]) {
    const proxy = parseEntry(entry);
    if (proxy) proxies.set(JSON.stringify(proxy.tdProxy), proxy);
    if (proxies.size === mostProxies) break;
  }
  return [...proxies.values()];
}

function parseEntry(entry: unknown): ProxyConfig | null {
  if (typeof entry === "string") return parseProxyLink(entry);
  if (typeof entry !== "object" || entry === null) return null;
  const { type, server, port, username, password, secret } = entry as Record<string, unknown>;
  const kind = kindOf(type ?? (secret ? "mtproto" : "socks5"));
  return kind && parseProxy({ kind, server, port, username, password, secret });
}

function kindOf(type: unknown): ProxyKind | null {
  return type === "socks5" || type === "http" || type === "mtproto" ? type : null;
}
