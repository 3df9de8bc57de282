import type { addedProxy } from "../../../protocol/generated/td.ts";
import { debugLog } from "../../base/debugLog.ts";
import type { TdAccount } from "../TdAccount.ts";
import { TdError } from "../TdError.ts";
import { TdJson } from "../TdJson.ts";
import { type ProxyConfig, proxyKindNames } from "./ProxyConfig.ts";

type Account = Pick<TdAccount, "clientId" | "query">;

interface WantedProxies {
  readonly inForce: ProxyConfig | null;
  readonly list: readonly ProxyConfig[];
}

/**
 * Gives an account the wanted proxies in place of those that TDLib listed for it, as long as they are still wanted.
 * The result is a proxy that TDLib refuses, if there is one.
 */
export async function alignProxies(
  account: Account,
  listed: readonly addedProxy[],
  { inForce, list }: WantedProxies,
  isCurrent: () => boolean,
): Promise<ProxyConfig | null> {
  const wanted = inForce ? [inForce, ...list.filter((proxy) => !proxy.equals(inForce))] : list;
  if (!inForce && isCurrent() && listed.some(({ is_enabled }) => is_enabled)) await disable(account);
  const kept = new Set<number>();
  for (const proxy of wanted) {
    if (!isCurrent()) return null;
    const known = listed.find((entry) => proxy.matchesTdProxy(entry.proxy));
    try {
      kept.add(await give(account, proxy, known, proxy === inForce));
    } catch (error) {
      debugLog(`🌐 [Zelk] proxy apply failed: ${labelOf(proxy)}: ${error}`);
      if (!known && error instanceof TdError && error.code === 400) return proxy;
      throw error;
    }
  }
  for (const { id } of listed) {
    if (!isCurrent()) return null;
    if (!kept.has(id)) await account.query({ "@type": "removeProxy", proxy_id: id });
  }
  return null;
}

/** The result is TDLib's number for the proxy. */
async function give(
  account: Account,
  proxy: ProxyConfig,
  known: addedProxy | undefined,
  enable: boolean,
): Promise<number> {
  if (known && (known.is_enabled || !enable)) return known.id;
  const { id } = known ?? (await account.query({ "@type": "addProxy", proxy: proxy.tdProxy, enable }));
  if (known) await account.query({ "@type": "enableProxy", proxy_id: id });
  if (enable) {
    debugLog(`🌐 [Zelk] proxy enabled: ${labelOf(proxy)} for client ${account.clientId}`);
    account.query({ "@type": "pingProxy", proxy: proxy.tdProxy }).then(
      (reply) => debugLog(`🌐 [Zelk] proxy ping result: ${TdJson.encode(reply)}`),
      (error) => debugLog(`🌐 [Zelk] proxy ping failed: ${error}`),
    );
  }
  return id;
}

async function disable(account: Account): Promise<void> {
  try {
    await account.query({ "@type": "disableProxy" });
    debugLog(`🌐 [Zelk] proxy disabled for client ${account.clientId}`);
  } catch (error) {
    debugLog(`🌐 [Zelk] failed to disable proxy: ${error}`);
    throw error;
  }
}

function labelOf({ kind, server, port }: ProxyConfig): string {
  return `${proxyKindNames[kind]} ${server.trim()}:${port}`;
}
