import { normalizeSecret } from "./normalizeSecret.ts";
import { ProxyConfig, type ProxyKind } from "./ProxyConfig.ts";

const longestServer = 253;
const longestText = 255;

/** What a link, a list or a form says of a proxy. Nothing in it is to be trusted. */
interface ProxyDescription {
  readonly kind: ProxyKind;
  readonly server: unknown;
  readonly port: unknown;
  readonly username?: unknown;
  readonly password?: unknown;
  readonly secret?: unknown;
}

/** The proxy, ready to be turned on, or null when the description makes none. */
export function parseProxy(described: ProxyDescription): ProxyConfig | null {
  const { kind } = described;
  const server = textOf(described.server).trim();
  const port = portOf(described.port);
  const username = kind === "mtproto" ? "" : textOf(described.username);
  const password = kind === "mtproto" ? "" : textOf(described.password);
  const secret = kind === "mtproto" ? normalizeSecret(textOf(described.secret)) : "";
  const isComplete = isServer(server) && port !== null && secret !== null;
  if (!isComplete || username.length > longestText || password.length > longestText) return null;
  return new ProxyConfig({ configured: true, enabled: true, kind, server, port, username, password, secret });
}

/** A host name in any script, or an IP address. */
function isServer(text: string): boolean {
  return (
    text.length <= longestServer &&
    /^(?:[\p{L}\p{N}][\p{L}\p{M}\p{N}._-]*|[0-9a-f:.]*:[0-9a-f:.]*)$/iu.test(text)
  );
}

function portOf(value: unknown): number | null {
  const text = typeof value === "number" ? String(value) : textOf(value).trim();
  const port = /^\d{1,5}$/.test(text) ? Number(text) : 0;
  return port >= 1 && port <= 65_535 ? port : null;
}

function textOf(value: unknown): string {
  return typeof value === "string" ? value : "";
}
