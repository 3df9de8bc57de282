import { expect, test } from "vitest";
import { parseCatalog } from "../../settings/proxy/ProxyCatalog.ts";
import { ProxyConfig } from "./ProxyConfig.ts";
import { parseProxyLink } from "./parseProxyLink.ts";

const key = "0123456789abcdef0123456789abcdef";
const web = `ee${key}676f6f676c652e636f6d`;
/** As TDLib writes it. */
const webBase64 = "7gEjRWeJq83vASNFZ4mrze9nb29nbGUuY29t";

const mtproto = (secret: string) => ({ kind: "mtproto", server: "a.b", port: 443, secret });
const socks = { kind: "socks5", server: "1.2.3.4", port: 1080 };

test.each([
  [`tg://proxy?server=a.b&port=443&secret=${web}`, mtproto(webBase64)],
  [`tg:proxy?server=a.b&port=443&secret=${webBase64}`, mtproto(webBase64)],
  [`t.me/proxy?server=a.b&port=443&secret=DD${key}`, mtproto(`dd${key}`)],
  [
    "https://t.me/socks?server=1.2.3.4&port=1080&user=u&pass=p%26",
    { ...socks, username: "u", password: "p&" },
  ],
  ["tg://socks/?server=1.2.3.4&port=1080", socks],
  ["tg://socks?server=2001:db8::1&port=1080", { ...socks, server: "2001:db8::1" }],
  ["https://t.me/socks?server=прокси.рф&port=1", { ...socks, server: "прокси.рф", port: 1 }],
])("the link %s", (link, expected) => {
  expect(parseProxyLink(link)).toMatchObject({ ...expected, enabled: true, configured: true });
});

test.each([
  "https://t.me.evil.test/socks?server=1.2.3.4&port=1080",
  "javascript://t.me/socks?server=1.2.3.4&port=1080",
  "https://t.me/socks/x?server=1.2.3.4&port=1080",
  "tg://socks?server=1.2.3.4",
  "tg://socks?server=1.2.3.4&port=0",
  "tg://socks?server=1.2.3.4&port=65536",
  "tg://socks?server=1.2.3.4&port=1e3",
  "tg://socks?server=a%20b&port=1",
  "tg://socks?server=a/b&port=1",
  "tg://socks?server=..&port=1",
  `tg://socks?server=${"a".repeat(254)}&port=1`,
  "tg://proxy?server=a.b&port=443&secret=",
  `tg://proxy?server=a.b&port=443&secret=ab${key}`,
  "tg://proxy?server=a.b&port=443&secret=zz",
  "not a link",
  "",
])("no proxy: %s", (link) => {
  expect(parseProxyLink(link)).toBeNull();
});

test("a list gives every proxy once, and leaves out what is none", () => {
  const entries = [
    { server: "1.2.3.4", port: 1080 },
    { server: "1.2.3.4", port: "1080", type: "socks5" },
    { type: "http", server: "h", port: 80, username: "u", extra: {} },
    { server: "a.b", port: 443, secret: web },
    `tg://proxy?server=a.b&port=443&secret=${webBase64}`,
    { type: "ftp", server: "a", port: 1 },
    { server: { toString: "x" }, port: 1 },
    null,
    7,
  ];
  const proxies = parseCatalog(JSON.stringify({ proxies: entries }));
  expect(proxies.map(({ kind, server }) => `${kind} ${server}`)).toEqual([
    "socks5 1.2.3.4",
    "http h",
    "mtproto a.b",
  ]);
  const many = Array.from({ length: 500 }, (_, index) => ({ server: "a", port: index + 1 }));
  expect(parseCatalog(JSON.stringify({ proxies: many }))).toHaveLength(100);
});

test.each(["", "{", "null", "[]", '{"proxies":{"0":{}}}', '{"proxies":"x"}'])("no list: %s", (document) => {
  expect(parseCatalog(document)).toEqual([]);
});

test("a proxy is the same in whichever form its secret stands", () => {
  const saved = new ProxyConfig({ kind: "mtproto", server: "a.b", port: 443, secret: web });
  const listed = saved.copyWith({ secret: webBase64 });
  expect(saved.matchesTdProxy(listed.tdProxy)).toBe(true);
  expect(ProxyConfig.fromTdProxy(listed.tdProxy)).toMatchObject(mtproto(webBase64));
});
