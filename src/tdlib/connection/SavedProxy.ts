import { debugLog } from "../../base/debugLog.ts";
import { reportError } from "../../base/reportError.ts";
import { withTimeout } from "../../base/timing.ts";
import type { Preferences } from "../../platform/Preferences.ts";
import { TdJson } from "../TdJson.ts";
import type { TdAnswer, TdFunctionName, TdRequest } from "../TdObject.ts";
import type { TdRequests } from "../TdRequests.ts";
import { ProxyConfig, proxyKindNames } from "./ProxyConfig.ts";

const requestLimitMs = 8_000;

/** Makes TDLib use the saved proxy, in each client once by itself and whenever somebody asks. */
export class SavedProxy {
  /** How often each client was given one. */
  private readonly applied = new Map<number, number>();

  constructor(
    private readonly preferences: Preferences,
    private readonly requests: TdRequests,
  ) {}

  applyOnce(clientId: number): void {
    if (!this.applied.has(clientId)) this.applySaved(clientId).catch(reportError);
  }

  async applySaved(clientId: number): Promise<void> {
    this.begin(clientId);
    await this.apply(await ProxyConfig.load(this.preferences), clientId);
  }

  async apply(config: ProxyConfig, clientId: number): Promise<void> {
    const isLatest = this.begin(clientId);
    if (!config.configured) return;
    if (config.isUsable) await this.enable(config, clientId, isLatest);
    else await this.disable(clientId);
  }

  forget(clientId: number): void {
    this.applied.delete(clientId);
  }

  /** The returned function tells whether nobody chose another one since. */
  private begin(clientId: number): () => boolean {
    const count = (this.applied.get(clientId) ?? 0) + 1;
    this.applied.set(clientId, count);
    return () => this.applied.get(clientId) === count;
  }

  private async enable(config: ProxyConfig, clientId: number, isLatest: () => boolean): Promise<void> {
    const label = `${proxyKindNames[config.kind]} ${config.server.trim()}:${config.port}`;
    try {
      const { proxies } = await this.ask({ "@type": "getProxies" }, clientId);
      const { id } =
        proxies.find(({ proxy }) => config.matchesTdProxy(proxy)) ??
        (await this.ask(config.addProxyRequest, clientId));
      if (!isLatest()) return;
      await this.ask({ "@type": "enableProxy", proxy_id: id }, clientId);
      this.requests.query({ "@type": "pingProxy", proxy: config.tdProxy }, clientId).then(
        (reply) => debugLog(`🌐 [Zelk] proxy ping result: ${TdJson.encode(reply)}`),
        (error) => debugLog(`🌐 [Zelk] proxy ping failed: ${error}`),
      );
      debugLog(`🌐 [Zelk] proxy enabled: ${label} for client ${clientId}`);
    } catch (error) {
      debugLog(`🌐 [Zelk] proxy apply failed: ${label}: ${error}`);
      throw error;
    }
  }

  private async disable(clientId: number): Promise<void> {
    try {
      await this.ask({ "@type": "disableProxy" }, clientId);
      debugLog(`🌐 [Zelk] proxy disabled for client ${clientId}`);
    } catch (error) {
      debugLog(`🌐 [Zelk] failed to disable proxy: ${error}`);
    }
  }

  private ask<K extends TdFunctionName>(request: TdRequest<K>, clientId: number): Promise<TdAnswer<K>> {
    return withTimeout(this.requests.query(request, clientId), requestLimitMs);
  }
}
