/*
 * Tries the program's proxy handling on the real library, whose own list of proxies is the measure
 * of success. The rescue tests start signed in but with that list emptied, and offer dead and
 * working proxies to see which one remains. The last test adds proxies in unusual spellings and
 * checks that they are recognised again when they are used or removed.
 */
import { expect, it } from "vitest";
import type { ConnectionState, updateConnectionState } from "../../protocol/generated/td.ts";
import { Broadcast } from "../../src/base/Broadcast.ts";
import { SnapshotPreferences } from "../../src/platform/Preferences.ts";
import { ProxyRescue } from "../../src/settings/proxy/rescue/ProxyRescue.ts";
import { Proxies } from "../../src/tdlib/connection/Proxies.ts";
import { ProxyConfig } from "../../src/tdlib/connection/ProxyConfig.ts";
import type { TdAccount } from "../../src/tdlib/TdAccount.ts";
import type { TdClient } from "../../src/tdlib/TdClient.ts";
import { asTd } from "../../src/tdlib/testing/asTd.ts";
import { describeLibrary } from "../telegram/describeLibrary.ts";
import { silentUser } from "../telegram/line/acceptProxyRequest.ts";
import type { TestClient } from "./TestClient.ts";
import { withConnectedLibrary, withLibrary } from "./withLibrary.ts";

type ProxyClient = Pick<
  TdClient,
  "accountOpened" | "activeAccount" | "connectionState" | "openAccounts" | "query"
>;

/** What proxies need of the program's client, on a test's client. */
function proxyClient(td: TestClient): ProxyClient {
  // Assumes a client that is already connected. Later states come from updates, and
  // connectionState reads the variable anew on each call.
  let state: ConnectionState["@type"] = "connectionStateReady";
  td.updates.listen((update) => {
    if (update["@type"] === "updateConnectionState")
      state = asTd<updateConnectionState>(update).state["@type"];
  });
  const query: TdClient["query"] = (request) => td.query(request);
  const account = { query, clientId: 1, slot: 0 } as TdAccount;
  return {
    query,
    accountOpened: new Broadcast<TdAccount>(),
    activeAccount: account,
    openAccounts: [account],
    connectionState: () => state,
  };
}

const listOf = async (td: TestClient) => (await td.query({ "@type": "getProxies" })).proxies;

/** A signed-in client without a proxy, and the port of one that leads to Telegram. */
function withProxyPort(test: (td: TestClient, port: number) => Promise<void>): Promise<void> {
  return withConnectedLibrary(async (td) => {
    // The connected client reaches Telegram through a proxy of its own. Its port is kept and its
    // entry removed, so that the rescue starts from an empty list.
    const [way] = await listOf(td);
    await td.query({ "@type": "removeProxy", proxy_id: way!.id });
    await test(td, way!.proxy.port);
  });
}

const socks = (port: number, username = "") =>
  new ProxyConfig({ configured: true, enabled: true, server: "127.0.0.1", port, username });

/** A rescue that knows these proxies, and the user's own, of which there are none. */
function prepareRescue(td: TestClient, ...offered: ProxyConfig[]) {
  const client = proxyClient(td);
  const proxies = new Proxies(client, new SnapshotPreferences());
  const catalog = { fetchOrCached: async () => offered };
  return { client, proxies, rescue: new ProxyRescue({ client, proxies, catalog }) };
}

describeLibrary("network rescue on the real library", () => {
  it.each(["http", "socks5"] as const)("gets past dead proxies to a working %s one", (kind) =>
    withProxyPort(async (td, port) => {
      const working = socks(port).copyWith({ kind });
      // The working proxy comes last, behind one on port 1 and one that has the right port but the
      // silent user's name. A rescue that stopped at the first failure would not get to it.
      const { client, proxies, rescue } = prepareRescue(td, socks(1), socks(port, silentUser), working);
      // The elements are evaluated in order, so the phase is read after the run has ended.
      expect([await rescue.run(), rescue.phase.kind]).toEqual([true, "done"]);
      expect(client.connectionState()).toBe("connectionStateReady");
      expect(proxies.chosen).toEqual(working);
      // The lists must be equally long to match, so neither of the dead proxies may be left in the
      // library.
      await expect.poll(() => listOf(td)).toMatchObject([{ is_enabled: true, proxy: working.tdProxy }]);
    }),
  );

  it("ends, with everything as it was, when no proxy leads anywhere", () =>
    withProxyPort(async (td, port) => {
      const { proxies, rescue } = prepareRescue(td, socks(1), socks(port, silentUser));
      expect([await rescue.run(), rescue.phase.kind]).toEqual([false, "unreachable"]);
      // Nothing is chosen and the library's list is empty again, just as before the run.
      expect([proxies.chosen, await listOf(td)]).toEqual([null, []]);
    }));
});

describeLibrary("the user's proxies on the real library", () => {
  it("stay there in whatever form it keeps them", () =>
    withLibrary(async (td) => {
      await td.start();
      const proxies = new Proxies(proxyClient(td), new SnapshotPreferences());
      // Spaces and a control character in a name, a secret in capitals, and a host in mixed case
      // and another script: the library may keep these differently from how they were given.
      const own = [
        socks(1080, " a\u0007b  "),
        new ProxyConfig({ ...socks(443), kind: "mtproto", secret: `DD${"AB".repeat(16)}` }),
        new ProxyConfig({ ...socks(80), kind: "http", server: "Прокси.Example" }),
      ];
      for (const proxy of own) await proxies.use(proxy);
      const isOn = async () => (await listOf(td)).map(({ is_enabled }) => is_enabled);
      // Using a proxy switches the one before it off, so after three in a row the last is on.
      await expect.poll(isOn).toEqual([false, false, true]);
      const ids = (await listOf(td)).map(({ id }) => id);
      await proxies.use(own[0]!);
      await expect.poll(isOn).toEqual([true, false, false]);
      // The same ids show that the first proxy was found again in the library, not added a second
      // time in another form.
      expect((await listOf(td)).map(({ id }) => id)).toEqual(ids);
      await proxies.remove(own[0]!);
      // With the one in use removed, the other two stay and neither takes over.
      await expect.poll(isOn).toEqual([false, false]);
    }));
});
