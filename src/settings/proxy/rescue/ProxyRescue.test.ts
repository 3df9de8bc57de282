import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { Broadcast } from "../../../base/Broadcast.ts";
import { installPlatform } from "../../../platform/Platform.ts";
import { createTestPlatform } from "../../../platform/testing/createTestPlatform.ts";
import { ProxyConfig } from "../../../tdlib/connection/ProxyConfig.ts";
import type { TdClient } from "../../../tdlib/TdClient.ts";
import type { TdObject } from "../../../tdlib/TdObject.ts";
import type { TdUpdate } from "../../../tdlib/TdUpdate.ts";
import { ProxyAutoSwitch } from "./ProxyAutoSwitch.ts";
import { ProxyRescue } from "./ProxyRescue.ts";

const proxyAt = (server: string) =>
  new ProxyConfig({ configured: true, enabled: true, server, port: 1080, username: "" });

/** Telegram behind a few proxies: how long each takes to answer, and which of them really lead there. */
function network(
  pings: Readonly<Record<string, number>>,
  leadingThere: readonly string[],
  authorizationState = "authorizationStateReady",
) {
  const platform = createTestPlatform();
  installPlatform(platform);
  const updates = new Broadcast<TdUpdate>();
  const applied: string[] = [];
  let state = "connectionStateConnectingToProxy";
  const client = {
    query: async (request: TdObject): Promise<TdObject> => {
      if (request["@type"] === "getProxies") return { "@type": "addedProxies", proxies: [] };
      if (request["@type"] === "getAuthorizationState") return { "@type": authorizationState };
      const { server } = request.proxy as { server: string };
      if (!pings[server]) return new Promise(() => {});
      await new Promise((resolve) => setTimeout(resolve, pings[server]));
      return { "@type": "seconds", seconds: pings[server] / 1000 };
    },
    applyProxyConfig: async (proxy: ProxyConfig) => {
      applied.push(proxy.server);
      const isReady = leadingThere.includes(proxy.server);
      state = isReady ? "connectionStateReady" : "connectionStateConnectingToProxy";
      updates.add({ "@type": "updateConnectionState", state: { "@type": "connectionStateReady" } });
    },
    applySavedProxy: async () => client.applyProxyConfig(await ProxyConfig.load()),
    connectionState: () => state,
    subscribe: () => updates,
    changes: new Broadcast<void>(),
  };
  const catalog = { fetchOrCached: async () => [...Object.keys(pings), "silent"].map(proxyAt) };
  return {
    client: client as unknown as TdClient,
    catalog,
    applied,
    preferences: platform.preferences,
    updates,
  };
}

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it("turns on the fastest proxy that leads to Telegram", async () => {
  const { client, catalog, applied } = network({ slow: 300, fast: 80, fastest: 20 }, ["fast", "slow"]);
  const rescue = new ProxyRescue({ client, catalog });
  const result = rescue.run();
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await result).toBe(true);
  expect(rescue.phase).toEqual({ kind: "done", server: "fast", ms: 80 });
  expect([applied, (await ProxyConfig.load()).server]).toEqual([["fastest", "fast"], "fast"]);
});

it("puts the proxy back that was on before, when none leads there", async () => {
  const { client, catalog, applied } = network({ a: 20 }, []);
  await ProxyConfig.save(proxyAt("before"));
  const rescue = new ProxyRescue({ client, catalog });
  const result = rescue.run();
  await vi.advanceTimersByTimeAsync(60_000);
  expect([await result, rescue.phase.kind, applied]).toEqual([false, "failed", ["a", "before"]]);
});

it("trusts the ping where TDLib has no account to connect for", async () => {
  const { client, catalog } = network({ a: 20 }, [], "authorizationStateWaitPhoneNumber");
  const rescue = new ProxyRescue({ client, catalog });
  const result = rescue.run();
  await vi.advanceTimersByTimeAsync(8_000);
  expect([await result, (await ProxyConfig.load()).server]).toEqual([true, "a"]);
});

it("asks for a limited time, however many proxies are silent", async () => {
  const { client } = network({}, []);
  const silent = Array.from({ length: 100 }, (_, index) => proxyAt(`silent${index}`));
  const rescue = new ProxyRescue({ client, catalog: { fetchOrCached: async () => silent } });
  const result = rescue.run();
  await vi.advanceTimersByTimeAsync(75_000);
  expect([await result, rescue.phase.kind]).toEqual([false, "unreachable"]);
});

it("switches by itself after ten seconds at the proxy, and again half a minute later", async () => {
  const services = network({ other: 20 }, []);
  await ProxyConfig.save(proxyAt("dead"));
  const autoSwitch = new ProxyAutoSwitch(services);
  await autoSwitch.ensureStarted();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(services.applied).toEqual([]);
  await autoSwitch.setEnabled(true);
  await vi.advanceTimersByTimeAsync(9_900);
  expect(services.applied).toEqual([]);
  // The second proxy leads nowhere either: the first one comes back, until the next try.
  await vi.advanceTimersByTimeAsync(29_000);
  expect(services.applied).toEqual(["other", "dead"]);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(services.applied).toEqual(["other", "dead", "other"]);
  await autoSwitch.setEnabled(false);
  await vi.advanceTimersByTimeAsync(100_000);
  expect(services.applied).toEqual(["other", "dead", "other"]);
});

it("leaves a connection alone that recovers in time", async () => {
  const services = network({ other: 20 }, ["own"]);
  const autoSwitch = new ProxyAutoSwitch(services);
  await autoSwitch.ensureStarted();
  await autoSwitch.setEnabled(true);
  await vi.advanceTimersByTimeAsync(9_000);
  await services.client.applyProxyConfig(proxyAt("own"));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(services.applied).toEqual(["own"]);
});
