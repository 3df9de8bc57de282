import { expect, test } from "vitest";
import type { proxy } from "../../../protocol/generated/td.ts";
import { SnapshotPreferences } from "../../platform/Preferences.ts";
import { asTd } from "../testing/asTd.ts";
import { ProxyConfig } from "./ProxyConfig.ts";

const saved = { configured: true, enabled: true, server: " host ", port: 8080 };

test("survives storage", async () => {
  const prefs = new SnapshotPreferences();
  expect(ProxyConfig.load(prefs).configured).toBe(false);
  const config = new ProxyConfig({ ...saved, kind: "http", username: "u", password: "p" });
  await ProxyConfig.save(config, prefs);
  expect(ProxyConfig.load(prefs)).toEqual(config);
});

test.each([
  [{ kind: "mtproto", secret: "s" }, { "@type": "proxyTypeMtproto", secret: "s" }, true],
  [{ kind: "mtproto", secret: "s" }, { "@type": "proxyTypeMtproto", secret: "t" }, false],
  [{ kind: "socks5", secret: "unused" }, { "@type": "proxyTypeSocks5" }, true],
  [{ kind: "socks5" }, { "@type": "proxyTypeHttp" }, false],
  [{ kind: "http", username: "u" }, { "@type": "proxyTypeHttp", username: "u", password: "p" }, false],
] as const)("%o is the same proxy as TDLib's %o: %s", (values, type, expected) => {
  const config = new ProxyConfig({ ...saved, ...values });
  const listed = asTd<proxy>({ "@type": "proxy", server: "host", port: 8080, type });
  expect(config.matchesTdProxy(listed)).toBe(expected);
  expect(config.matchesTdProxy({ ...listed, port: 1 })).toBe(false);
});
