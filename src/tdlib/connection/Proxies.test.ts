import { beforeEach, expect, test } from "vitest";
import { Deferred } from "../../base/Deferred.ts";
import type { PreferenceValue } from "../../platform/Preferences.ts";
import { ProxyLists } from "../testing/ProxyLists.ts";
import { startTestClient } from "../testing/startTestClient.ts";
import { Proxies } from "./Proxies.ts";
import { ProxyConfig } from "./ProxyConfig.ts";

const proxyAt = (server: string) =>
  new ProxyConfig({ configured: true, enabled: true, kind: "socks5", server, port: 1080 });
const [a, b, c] = ["a", "b", "c"].map(proxyAt) as [ProxyConfig, ProxyConfig, ProxyConfig];

let lists: ProxyLists;
beforeEach(() => {
  lists = new ProxyLists();
});

/** The program with two accounts, of which the second answers only when `wait` lets it. */
async function start(
  preferences: Record<string, PreferenceValue> = {},
  wait: () => Promise<void> = async () => {},
) {
  const { client, library, platform } = await startTestClient({ preferences });
  client.addSlot();
  lists.script(library, (clientId) => (clientId === 2 ? wait() : Promise.resolve()));
  const proxies = new Proxies(client, platform.preferences);
  const stored = () =>
    Object.fromEntries(platform.preferences.keys().map((key) => [key, platform.preferences.get(key)!]));
  return { proxies, library, stored };
}

const serversOf = (proxies: Proxies) => proxies.list.map(({ server }) => server).join(" ");
const bothBecome = (list: string) => expect.poll(() => [lists.of(1), lists.of(2)]).toEqual([list, list]);
/** A line on which each answer takes its time. */
const slowly = () => new Promise<void>((resolve) => setTimeout(resolve, 20));
const savedAs = (server: string, enabled: boolean) => ({
  "zelk.proxy.enabled": enabled,
  "zelk.proxy.type": "socks5",
  "zelk.proxy.server": server,
  "zelk.proxy.port": 1080,
});

test("the last choice wins in every account, however slow one is", async () => {
  const { proxies } = await start({}, slowly);
  await Promise.all([proxies.use(a), proxies.use(b), proxies.use(null)]);
  expect([proxies.chosen, serversOf(proxies)]).toEqual([null, "a b"]);
  await bothBecome("a b");
  await proxies.use(a);
  await slowly();
  await Promise.all([proxies.use(b), proxies.use(null), proxies.use(b)]);
  await bothBecome("a [b]");
});

test("a changed or deleted proxy is so in every account, and at the next start", async () => {
  const { proxies, stored } = await start({}, slowly);
  await proxies.use(a);
  await proxies.use(b);
  await bothBecome("a [b]");
  await proxies.replace(b, c);
  expect([serversOf(proxies), proxies.chosen]).toEqual(["a c", c]);
  await bothBecome("a [c]");
  await proxies.remove(c);
  await bothBecome("a");
  const next = await start(stored());
  expect([serversOf(next.proxies), next.proxies.chosen]).toEqual(["a", null]);
});

test.each([
  { name: "given up", works: async () => false },
  { name: "ended by the user's own choice", works: null },
])("after a trial that is $name all is as before", async ({ works }) => {
  const { proxies } = await start();
  await proxies.use(a);
  await proxies.use(b);
  const isTrying = new Deferred<void>();
  const trial = proxies.try(c, async () => {
    isTrying.resolve();
    await expect.poll(() => lists.of(2)).toBe("a b [c]");
    return works ? works() : new Promise(() => {});
  });
  await isTrying.promise;
  expect(proxies.chosen).toBe(b);
  if (works) expect(await trial).toBe(false);
  else await proxies.use(b);
  await bothBecome("a [b]");
  expect(serversOf(proxies)).toBe("a b");
});

test.each([
  { name: "a proxy", before: [a], after: "[a]" },
  { name: "none", before: [], after: "" },
])("a crash during a trial leads back to $name", async ({ before, after }) => {
  const { proxies, stored } = await start();
  for (const proxy of before) await proxies.use(proxy);
  void proxies.try(c, () => new Promise(() => {}));
  await expect.poll(() => lists.of(1) + lists.of(2)).toMatch(/\[c\].*\[c\]/);
  await start(stored());
  await bothBecome(after);
});

test("a proxy that led there stays", async () => {
  const { proxies, stored } = await start();
  expect(await proxies.try(a, async () => true)).toBe(true);
  expect((await start(stored())).proxies.chosen).toEqual(a);
  await bothBecome("[a]");
});

test("nothing is kept of a proxy that the program found and its user changed", async () => {
  const { proxies, stored } = await start();
  const found = proxyAt("found.example");
  await proxies.try(found, async () => true);
  await proxies.replace(found, b);
  expect(JSON.stringify(stored())).not.toContain(found.server);
});

test("what TDLib refuses gets into no list, and takes nothing's place", async () => {
  const refused = proxyAt(ProxyLists.refused);
  const { proxies } = await start();
  await proxies.use(a);
  await expect(proxies.use(refused)).rejects.toThrow("Wrong proxy");
  await expect(proxies.replace(a, refused)).rejects.toThrow("Wrong proxy");
  expect(await proxies.try(refused, async () => true)).toBe(false);
  expect([serversOf(proxies), proxies.chosen]).toEqual(["a", a]);
  await bothBecome("[a]");
  const spoilt = await start(savedAs(ProxyLists.refused, true));
  await expect.poll(() => serversOf(spoilt.proxies)).toBe("a");
  expect(spoilt.proxies.chosen).toBe(null);
});

test("the lists that earlier versions left to TDLib come together, without what was deleted meanwhile", async () => {
  for (const proxy of [a, b]) lists.add(1, proxy.tdProxy, proxy === b);
  for (const proxy of [a, c]) lists.add(2, proxy.tdProxy, true);
  const opened = new Deferred<void>();
  const { proxies, stored } = await start(savedAs("b", true), () => opened.promise);
  await expect.poll(() => serversOf(proxies)).toBe("b a");
  await proxies.remove(a);
  await expect.poll(() => lists.of(1)).toBe("[b]");
  opened.resolve();
  await bothBecome("[b] c");
  expect(serversOf((await start(stored())).proxies)).toBe("b c");
});

test("until a proxy is chosen TDLib's own are left alone", async () => {
  lists.add(1, a.tdProxy, true);
  const { library } = await start();
  await slowly();
  expect(library.requests("getProxies")).toEqual([]);
  expect(lists.of(1)).toBe("[a]");
});
