import type { ProxyConfig } from "./ProxyConfig.ts";
import { parseProxy } from "./parseProxy.ts";

const linkHosts = ["t.me", "telegram.me", "telegram.dog"];

/** The proxy that a Telegram link describes: "tg://socks?…", "https://t.me/proxy?…"; null for any other link. */
export function parseProxyLink(link: string): ProxyConfig | null {
  const text = link.trim();
  const address = /^[a-z]+:/i.test(text) ? text : `https://${text}`;
  if (!URL.canParse(address)) return null;
  const { protocol, hostname, pathname, searchParams } = new URL(address);
  const isApp = protocol === "tg:";
  if (!isApp && !(/^https?:$/.test(protocol) && linkHosts.includes(hostname.replace(/^www\./, ""))))
    return null;
  const path = (isApp ? hostname + pathname : pathname).replace(/^\/+|\/+$/g, "").toLowerCase();
  const server = searchParams.get("server");
  const port = searchParams.get("port");
  if (path === "proxy") {
    // In a link a plus sign stands for a blank, which no secret has.
    const secret = searchParams.get("secret")?.replaceAll(" ", "+");
    return parseProxy({ kind: "mtproto", server, port, secret });
  }
  if (path !== "socks") return null;
  const username = searchParams.get("user");
  return parseProxy({ kind: "socks5", server, port, username, password: searchParams.get("pass") });
}
