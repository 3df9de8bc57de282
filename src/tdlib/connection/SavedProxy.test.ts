import { expect, test } from "vitest";
import { Deferred } from "../../base/Deferred.ts";
import { startTestClient } from "../testing/startTestClient.ts";
import { ProxyConfig } from "./ProxyConfig.ts";

const saved = {
  "zelk.proxy.enabled": true,
  "zelk.proxy.type": "socks5",
  "zelk.proxy.server": " proxy.example ",
  "zelk.proxy.port": 1080,
};
const listed = (id: number, type: object) => ({
  "@type": "addedProxy",
  id,
  proxy: { "@type": "proxy", server: "proxy.example", port: 1080, type },
});
const socks = (password: string) => ({ "@type": "proxyTypeSocks5", username: "", password });

test.each([
  { name: "a proxy that was never saved", preferences: {}, sent: [] },
  {
    name: "a proxy that was switched off",
    preferences: { ...saved, "zelk.proxy.enabled": false },
    sent: ["disableProxy"],
  },
  {
    name: "a proxy that TDLib knows",
    preferences: saved,
    sent: ["getProxies", "enableProxy", "pingProxy"],
    id: 4,
  },
  {
    name: "a proxy with another password than TDLib's",
    preferences: { ...saved, "zelk.proxy.password": "new" },
    sent: ["getProxies", "addProxy", "enableProxy", "pingProxy"],
    id: 9,
  },
])("applies $name", async ({ preferences, sent, id }) => {
  const { client, library } = await startTestClient({ preferences });
  library
    .answer("getProxies", {
      "@type": "addedProxies",
      proxies: [listed(3, socks("old")), listed(4, socks(""))],
    })
    .answer("addProxy", listed(9, socks("new")))
    .answer("enableProxy", { "@type": "ok" })
    .answer("disableProxy", { "@type": "ok" });
  await client.applySavedProxy();
  expect(library.sentTypes).toEqual(sent);
  if (id) expect(library.requests("enableProxy")).toMatchObject([{ proxy_id: id }]);
});

test("each client gets the proxy once by itself, also one that isn't active", async () => {
  const { client, library } = await startTestClient({
    preferences: { ...saved, "zelk.proxy.enabled": false },
  });
  const slot = client.addSlot();
  library.push(
    {
      "@type": "updateAuthorizationState",
      authorization_state: { "@type": "authorizationStateWaitTdlibParameters" },
    },
    2,
  );
  await expect.poll(() => library.sentTo(2, "disableProxy")).toHaveLength(1);
  for (const next of [slot, 0, slot, 0]) client.setActive(next);
  await expect.poll(() => library.requests("disableProxy")).toHaveLength(2);
});

test("every account uses the proxy that was chosen last, however slow it is", async () => {
  const { client, library } = await startTestClient();
  client.addSlot();
  const first = new Deferred<void>();
  let asked = 0;
  library
    .answer("getProxies", async (_, clientId) => {
      if (clientId === 2 && ++asked === 1) await first.promise;
      return { "@type": "addedProxies", proxies: [listed(3, socks("old")), listed(4, socks("new"))] };
    })
    .answer("enableProxy", { "@type": "ok" });
  const proxy = (password: string) =>
    new ProxyConfig({ configured: true, enabled: true, server: "proxy.example", port: 1080, password });
  await client.applyProxyConfig(proxy("old"));
  await client.applyProxyConfig(proxy("new"));
  await expect.poll(() => library.sentTo(2, "enableProxy")).toMatchObject([{ proxy_id: 4 }]);
  first.resolve();
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(library.sentTo(2, "enableProxy")).toHaveLength(1);
});

test("a proxy that TDLib refuses fails the one who applies it", async () => {
  const { client, library } = await startTestClient({ preferences: saved });
  library
    .answer("getProxies", { "@type": "addedProxies", proxies: [] })
    .answer("addProxy", { "@type": "error", code: 400, message: "Wrong proxy" });
  await expect(client.applySavedProxy()).rejects.toThrow("Wrong proxy");
});
