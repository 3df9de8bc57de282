import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { Proxies } from "../../../tdlib/connection/Proxies.ts";
import { ProxyConfig } from "../../../tdlib/connection/ProxyConfig.ts";
import { ProxyLists } from "../../../tdlib/testing/ProxyLists.ts";
import { startTestClient } from "../../../tdlib/testing/startTestClient.ts";
import { ProxyAutoSwitch } from "./ProxyAutoSwitch.ts";
import { ProxyRescue } from "./ProxyRescue.ts";

const proxyAt = (server: string) =>
  new ProxyConfig({ configured: true, enabled: true, server, port: 1080, username: "" });

/** Telegram behind a few proxies: how long each takes to answer, and which of them really lead there. */
async function network(
  pings: Readonly<Record<string, number>>,
  leadingThere: readonly string[],
  authorizationState = "authorizationStateReady",
) {
  const { client, library, platform } = await startTestClient();
  const lists = new ProxyLists();
  /** Every proxy that was in force, in order; "" for none. */
  const applied: string[] = [];
  lists.script(library);
  lists.onSwitch = (server) => {
    applied.push(server);
    const isReady = leadingThere.includes(server);
    const state = isReady ? "connectionStateReady" : "connectionStateConnectingToProxy";
    library.push({ "@type": "updateConnectionState", state: { "@type": state } });
  };
  library.answer("getAuthorizationState", { "@type": authorizationState });
  library.answer("pingProxy", async ({ proxy }) => {
    const ms = pings[proxy!.server!];
    if (!ms) return library.never();
    await new Promise((resolve) => setTimeout(resolve, ms));
    return { "@type": "seconds", seconds: ms / 1000 };
  });
  const catalog = { fetchOrCached: async () => [...Object.keys(pings), "silent"].map(proxyAt) };
  const { preferences } = platform;
  const proxies = new Proxies(client, preferences);
  return { client, proxies, catalog, applied, preferences };
}

const machine = { onLine: true };

function setOnLine(onLine: boolean): void {
  machine.onLine = onLine;
  window.dispatchEvent(new Event(onLine ? "online" : "offline"));
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal("window", new EventTarget());
  vi.stubGlobal("navigator", machine);
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it("turns on the fastest proxy that leads to Telegram", async () => {
  const services = await network({ slow: 300, fast: 80, fastest: 20 }, ["fast", "slow"]);
  const rescue = new ProxyRescue(services);
  const result = rescue.run();
  await vi.advanceTimersByTimeAsync(30_000);
  expect(await result).toBe(true);
  expect(rescue.phase).toEqual({ kind: "done", server: "fast", ms: 80 });
  expect([services.applied, services.proxies.chosen?.server]).toEqual([["fastest", "", "fast"], "fast"]);
});

it.each([
  { name: "none leads there", givesUp: false },
  { name: "it is given up", givesUp: true },
])("puts the proxy back that was on before, when $name", async ({ givesUp }) => {
  const services = await network({ a: 20 }, []);
  await services.proxies.use(proxyAt("before"));
  const rescue = new ProxyRescue(services);
  const result = rescue.run();
  // One proxy is silent: that takes two seconds.
  await vi.advanceTimersByTimeAsync(5_000);
  expect([rescue.phase.kind, services.applied]).toEqual(["waiting", ["before", "a"]]);
  if (givesUp) rescue.dispose();
  await vi.advanceTimersByTimeAsync(givesUp ? 10 : 60_000);
  expect([await result, rescue.phase.kind, services.applied]).toEqual([
    false,
    "failed",
    ["before", "a", "before"],
  ]);
});

it("trusts the ping where TDLib has no account to connect for", async () => {
  const services = await network({ a: 20 }, [], "authorizationStateWaitPhoneNumber");
  const result = new ProxyRescue(services).run();
  await vi.advanceTimersByTimeAsync(8_000);
  expect([await result, services.proxies.chosen?.server]).toEqual([true, "a"]);
});

it("asks for a limited time, however many proxies are silent", async () => {
  const services = await network({}, []);
  const silent = Array.from({ length: 100 }, (_, index) => proxyAt(`silent${index}`));
  const rescue = new ProxyRescue({ ...services, catalog: { fetchOrCached: async () => silent } });
  const result = rescue.run();
  await vi.advanceTimersByTimeAsync(75_000);
  expect([await result, rescue.phase.kind]).toEqual([false, "unreachable"]);
});

it("reaches a living proxy past the many that have died in the user's list", async () => {
  const services = await network({ offered: 20 }, ["offered"]);
  for (let number = 0; number < 40; number++) await services.proxies.use(proxyAt(`dead${number}`));
  const result = new ProxyRescue(services).run();
  await vi.advanceTimersByTimeAsync(75_000);
  expect([await result, services.proxies.chosen?.server]).toEqual([true, "offered"]);
});

it("reaches the last of many with the next search, when the first one had no time for it", async () => {
  const services = await network({ last: 20 }, ["last"]);
  const dead = Array.from({ length: 40 }, (_, index) => proxyAt(`dead${index}`));
  const catalog = { fetchOrCached: async () => [...dead, proxyAt("last")] };
  const search = async () => {
    const result = new ProxyRescue({ ...services, catalog }).run();
    await vi.advanceTimersByTimeAsync(75_000);
    return result;
  };
  expect([await search(), await search()]).toEqual([false, true]);
});

it("forgets what it found itself and was dead for weeks, and nothing else", async () => {
  const pings: Record<string, number> = { spring: 20 };
  const services = await network(pings, ["spring", "summer", "autumn"]);
  const { proxies } = services;
  await proxies.use(proxyAt("own"));
  const search = async (living: string) => {
    for (const name of Object.keys(pings)) delete pings[name];
    pings[living] = 20;
    const result = new ProxyRescue(services).run();
    await vi.advanceTimersByTimeAsync(75_000);
    expect([await result, proxies.chosen?.server]).toEqual([true, living]);
    return proxies.list.map(({ server }) => server);
  };
  const weeks = (count: number) => vi.setSystemTime(Date.now() + count * 7 * 24 * 3_600_000);
  expect(await search("spring")).toEqual(["own", "spring"]);
  weeks(10);
  // It may have worked until a moment ago.
  expect(await search("summer")).toEqual(["own", "spring", "summer"]);
  weeks(4);
  expect(await search("autumn")).toEqual(["own", "summer", "autumn"]);
});

it("switches by itself after ten seconds at the proxy, and again half a minute later", async () => {
  const services = await network({ other: 20 }, []);
  const { applied } = services;
  await services.proxies.use(proxyAt("dead"));
  const autoSwitch = new ProxyAutoSwitch(services);
  await autoSwitch.ensureStarted();
  await vi.advanceTimersByTimeAsync(60_000);
  expect(applied).toEqual(["dead"]);
  await autoSwitch.setEnabled(true);
  await vi.advanceTimersByTimeAsync(9_900);
  expect(applied).toEqual(["dead"]);
  // The second proxy leads nowhere either: the first one comes back, until the next try.
  await vi.advanceTimersByTimeAsync(29_000);
  expect(applied).toEqual(["dead", "other", "dead"]);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(applied).toEqual(["dead", "other", "dead", "other"]);
  // Nobody looks any further, and the one that was being tried doesn't stay.
  await autoSwitch.setEnabled(false);
  await vi.advanceTimersByTimeAsync(100_000);
  expect(applied).toEqual(["dead", "other", "dead", "other", "dead"]);
});

it("leaves a connection alone that recovers in time", async () => {
  const services = await network({ other: 20 }, ["own"]);
  await services.proxies.use(proxyAt("dead"));
  const autoSwitch = new ProxyAutoSwitch(services);
  await autoSwitch.ensureStarted();
  await autoSwitch.setEnabled(true);
  await vi.advanceTimersByTimeAsync(9_000);
  await services.proxies.use(proxyAt("own"));
  await vi.advanceTimersByTimeAsync(60_000);
  expect(services.applied).toEqual(["dead", "own"]);
});

it("doesn't blame a proxy for a machine without a network", async () => {
  const services = await network({ other: 20 }, ["other"]);
  await services.proxies.use(proxyAt("own"));
  const autoSwitch = new ProxyAutoSwitch(services);
  await autoSwitch.ensureStarted();
  await autoSwitch.setEnabled(true);
  await vi.advanceTimersByTimeAsync(9_000);
  setOnLine(false);
  await vi.advanceTimersByTimeAsync(600_000);
  setOnLine(true);
  await vi.advanceTimersByTimeAsync(9_000);
  expect(services.applied).toEqual(["own"]);
  await vi.advanceTimersByTimeAsync(10_000);
  expect(services.applied).toEqual(["own", "other"]);
});
