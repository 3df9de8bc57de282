import { expect, it } from "vitest";
import type { ConnectionState, updateConnectionState } from "../../protocol/generated/td.ts";
import { installPlatform } from "../../src/platform/Platform.ts";
import { SnapshotPreferences } from "../../src/platform/Preferences.ts";
import { createTestPlatform } from "../../src/platform/testing/createTestPlatform.ts";
import { listProxies, type ProxyClient } from "../../src/settings/proxy/proxyRequests.ts";
import { ProxyRescue } from "../../src/settings/proxy/rescue/ProxyRescue.ts";
import { ProxyConfig } from "../../src/tdlib/connection/ProxyConfig.ts";
import { SavedProxy } from "../../src/tdlib/connection/SavedProxy.ts";
import type { TdRequests } from "../../src/tdlib/TdRequests.ts";
import { asTd } from "../../src/tdlib/testing/asTd.ts";
import type { TestClient } from "./TestClient.ts";
import { silentUser } from "./telegram/acceptProxyRequest.ts";
import { describeLibrary, withConnectedLibrary } from "./withLibrary.ts";

/** What the program's client does with proxies, on a test's client. */
function proxyClient(td: TestClient): ProxyClient {
  let state: ConnectionState["@type"] = "connectionStateReady";
  td.updates.listen((update) => {
    if (update["@type"] === "updateConnectionState")
      state = asTd<updateConnectionState>(update).state["@type"];
  });
  const requests = { query: (request: Parameters<TdRequests["query"]>[0]) => td.query(request) };
  const saved = new SavedProxy(preferences, requests as unknown as TdRequests);
  return {
    query: (request) => td.query(request),
    connectionState: () => state,
    applyProxyConfig: (config) => saved.apply(config, 1),
    applySavedProxy: () => saved.applySaved(1),
  };
}

let preferences = new SnapshotPreferences();

/** A signed-in client without a proxy, and the port of one that leads to Telegram. */
function withProxyPort(test: (client: ProxyClient, port: number) => Promise<void>): Promise<void> {
  return withConnectedLibrary(async (td) => {
    const platform = createTestPlatform();
    installPlatform(platform);
    preferences = platform.preferences as SnapshotPreferences;
    const client = proxyClient(td);
    const [way] = await listProxies(client);
    await client.query({ "@type": "removeProxy", proxy_id: way!.id });
    await test(client, way!.proxy.port);
  });
}

const socks = (port: number, username = "") =>
  new ProxyConfig({ configured: true, enabled: true, server: "127.0.0.1", port, username });

const offering = (...proxies: ProxyConfig[]) => ({ fetchOrCached: async () => proxies });

describeLibrary("network rescue on the real library", () => {
  it.each(["http", "socks5"] as const)("gets past dead proxies to a working %s one", (kind) =>
    withProxyPort(async (client, port) => {
      const working = socks(port).copyWith({ kind });
      const catalog = offering(socks(1), socks(port, silentUser), working);
      const rescue = new ProxyRescue({ client, catalog });
      expect([await rescue.run(), rescue.phase.kind]).toEqual([true, "done"]);
      expect(client.connectionState()).toBe("connectionStateReady");
      expect(await ProxyConfig.load()).toEqual(working);
    }),
  );

  it("ends, with everything as it was, when no proxy leads anywhere", () =>
    withProxyPort(async (client, port) => {
      const rescue = new ProxyRescue({ client, catalog: offering(socks(1), socks(port, silentUser)) });
      expect([await rescue.run(), rescue.phase.kind]).toEqual([false, "unreachable"]);
      expect((await ProxyConfig.load()).isUsable).toBe(false);
    }));
});
