/*
 * Keeps the account's proxy list and simulates switching between proxies. An added proxy passes
 * through checked, then store, which hands over to enable when the proxy is to be used. The
 * entries of account.proxies are replaced and never edited, and enable also changes the connection
 * state and starts connecting.
 */
import type * as td from "../../protocol/generated/td.ts";
import type { Account } from "../Account.ts";
import { asStored } from "../core/asStored.ts";
import { local, ok, type Received, refuse, server } from "../core/requests.ts";

/** At least 16 bytes, in hexadecimal or Base64. */
const isSecret = (secret: string) => /^([0-9a-f]{2}){16,}$/i.test(secret) || /^[\w+/-]{22,}=*$/.test(secret);

function checked(proxy: Received<td.proxy$Input> | undefined): td.proxy {
  if (!proxy?.server) return refuse(400, "Server name must be non-empty");
  if (proxy.port <= 0 || proxy.port > 65_535) refuse(400, "Wrong port number");
  if (!proxy.type) refuse(400, "Proxy type must be non-empty");
  // Only an MTProto proxy has its secret tested, so the other types pass without this check.
  if (proxy.type?.["@type"] === "proxyTypeMtproto" && !isSecret(proxy.type.secret))
    refuse(400, "Wrong proxy secret");
  return asStored<td.proxy>(proxy);
}

/** Only one proxy is in use at a time. */
function enable(account: Account, id: number): void {
  // An id of 0 matches no entry, so enable(account, 0) turns every proxy off and connects
  // directly. Ids given out by addProxy start at 1.
  for (const [other, proxy] of account.proxies)
    account.proxies.set(other, { ...proxy, is_enabled: other === id });
  account.setConnection({ "@type": id ? "connectionStateConnectingToProxy" : "connectionStateConnecting" });
  void account.connect();
}

function store(
  account: Account,
  id: number,
  proxy: td.proxy,
  isEnabled: boolean,
  comment: string,
): td.addedProxy {
  account.proxies.set(id, {
    "@type": "addedProxy",
    id,
    last_used_date: 0,
    is_enabled: isEnabled,
    comment,
    proxy,
  });
  if (isEnabled) enable(account, id);
  // Read back from the map, because enable has put a copy in place of the object stored above.
  return account.proxies.get(id) as td.addedProxy;
}

export const proxyRequests = {
  ...local({
    addProxy(account, { proxy, enable: isEnabled, comment }) {
      const added = checked(proxy);
      const same = [...account.proxies.values()].find(
        (other) => JSON.stringify(other.proxy) === JSON.stringify(added),
      );
      // A proxy with equal contents keeps its id and its entry is overwritten. Otherwise the
      // highest id plus one is taken: 1 and 4 give 5, and an empty list gives 1.
      return store(
        account,
        same?.id ?? Math.max(0, ...account.proxies.keys()) + 1,
        added,
        isEnabled,
        comment,
      );
    },
    enableProxy(account, { proxy_id }) {
      if (!account.proxies.has(proxy_id)) refuse(400, "Unknown proxy identifier");
      enable(account, proxy_id);
      return ok;
    },
    disableProxy(account) {
      // Without an enabled proxy nothing changes, so the connection isn't restarted.
      if ([...account.proxies.values()].some((proxy) => proxy.is_enabled)) enable(account, 0);
      return ok;
    },
    removeProxy(account, { proxy_id }) {
      if (!account.proxies.delete(proxy_id)) refuse(400, "Unknown proxy identifier");
      return ok;
    },
    getProxies: (account) => ({ "@type": "addedProxies", proxies: [...account.proxies.values()] }),
  }),

  ...server({
    pingProxy(_, { proxy }) {
      if (proxy?.server.includes("unreachable")) refuse(400, "Connection timeout expired");
      return { "@type": "seconds", seconds: 0.087 };
    },
  }),
};
