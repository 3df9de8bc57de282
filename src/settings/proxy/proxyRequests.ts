import { withTimeout } from "../../base/timing.ts";
import { ProxyConfig } from "../../tdlib/connection/ProxyConfig.ts";
import type { TdClient } from "../../tdlib/TdClient.ts";

export const requestLimitMs = 8_000;
const pingLimitMs = 12_000;

export type ProxyClient = Pick<
  TdClient,
  "applyProxyConfig" | "applySavedProxy" | "connectionState" | "query"
>;

/** A proxy in TDLib's own list. */
export interface ListedProxy {
  readonly id: number;
  readonly isEnabled: boolean;
  readonly proxy: ProxyConfig;
}

export async function listProxies(client: Pick<TdClient, "query">): Promise<readonly ListedProxy[]> {
  const { proxies } = await withTimeout(client.query({ "@type": "getProxies" }), requestLimitMs);
  return proxies.map(({ id, is_enabled, proxy }) => ({
    id,
    isEnabled: is_enabled,
    proxy: ProxyConfig.fromTdProxy(proxy),
  }));
}

/** How many milliseconds Telegram's answer takes through the proxy; null when there is none. */
export async function pingProxy(client: Pick<TdClient, "query">, proxy: ProxyConfig): Promise<number | null> {
  const request = client.query({ "@type": "pingProxy", proxy: proxy.tdProxy });
  const reply = await withTimeout(request, pingLimitMs).catch(() => null);
  return reply && Math.max(1, Math.round(reply.seconds * 1000));
}

/** Turns the proxy on, and remembers it for every account and start to come. */
export async function turnOnProxy(client: ProxyClient, proxy: ProxyConfig, fromLogin = false): Promise<void> {
  try {
    await client.applyProxyConfig(proxy);
    await ProxyConfig.save(proxy);
  } catch (error) {
    if (!fromLogin) throw error;
    // Before the login TDLib may not be ready yet: it takes the saved proxy when it is.
    await ProxyConfig.save(proxy);
    await client.applySavedProxy();
  }
}

export async function turnOffProxy(client: ProxyClient): Promise<void> {
  await ProxyConfig.disable();
  await client.applySavedProxy();
}
