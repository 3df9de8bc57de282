import type * as td from "../../../protocol/generated/td.ts";
import { isObject } from "../../base/isObject.ts";
import { parseObject } from "../../base/parseObject.ts";
import type { Preferences } from "../../platform/Preferences.ts";
import { PrefsMigration } from "../../platform/PrefsMigration.ts";
import { TdJson } from "../TdJson.ts";
import { normalizeSecret } from "./normalizeSecret.ts";

export type ProxyKind = "socks5" | "http" | "mtproto";

/** As people write them. */
export const proxyKindNames: Readonly<Record<ProxyKind, string>> = {
  socks5: "SOCKS5",
  http: "HTTP",
  mtproto: "MTProto",
};

interface ProxyConfigValues {
  configured?: boolean;
  enabled?: boolean;
  kind?: ProxyKind;
  server?: string;
  port?: number;
  username?: string;
  password?: string;
  secret?: string;
}

const key = (name: string) => `zelk.proxy.${name}`;

/** A proxy, and as it is saved whether it is on. */
export class ProxyConfig {
  /** Whether a proxy was ever saved; until then TDLib's own proxy settings are left alone. */
  readonly configured: boolean;
  readonly enabled: boolean;
  readonly kind: ProxyKind;
  readonly server: string;
  readonly port: number;
  readonly username: string;
  readonly password: string;
  readonly secret: string;

  constructor(values: ProxyConfigValues = {}) {
    this.configured = values.configured ?? false;
    this.enabled = values.enabled ?? false;
    this.kind = values.kind ?? "socks5";
    this.server = values.server ?? "";
    this.port = values.port ?? 0;
    this.username = values.username ?? "";
    this.password = values.password ?? "";
    this.secret = values.secret ?? "";
  }

  static load(prefs: Preferences): ProxyConfig {
    const text = (name: string) => PrefsMigration.getString(prefs, key(name));
    return new ProxyConfig({
      configured: PrefsMigration.containsKey(prefs, key("enabled")),
      enabled: PrefsMigration.getBool(prefs, key("enabled")),
      kind: kindOf(text("type")),
      server: text("server"),
      port: PrefsMigration.getInt(prefs, key("port")),
      username: text("username"),
      password: text("password"),
      secret: text("secret"),
    });
  }

  static async save(config: ProxyConfig, prefs: Preferences): Promise<void> {
    await Promise.all([
      prefs.set(key("enabled"), config.enabled),
      prefs.set(key("type"), config.kind),
      prefs.set(key("server"), config.server),
      prefs.set(key("port"), config.port),
      prefs.set(key("username"), config.username),
      prefs.set(key("password"), config.password),
      prefs.set(key("secret"), config.secret),
    ]);
  }

  /** An enabled proxy. */
  static fromTdProxy({ server, port, type }: td.proxy): ProxyConfig {
    return new ProxyConfig({
      configured: true,
      enabled: true,
      kind: kindOfTdType[type["@type"]],
      server,
      port,
      username: TdJson.str(type, "username"),
      password: TdJson.str(type, "password"),
      secret: TdJson.str(type, "secret"),
    });
  }

  /** Undefined for a kind that only another version knows. */
  static fromStored(text: string): ProxyConfig | undefined {
    const proxy = parseObject(text);
    const type = proxy?.type;
    const isKnown = isObject(type) && Object.hasOwn(kindOfTdType, String(type["@type"]));
    return isKnown ? ProxyConfig.fromTdProxy(proxy as unknown as td.proxy) : undefined;
  }

  copyWith(values: ProxyConfigValues): ProxyConfig {
    return new ProxyConfig({ ...this, ...values });
  }

  get isUsable(): boolean {
    return this.enabled && this.server.trim() !== "" && this.port >= 1;
  }

  get tdProxy() {
    return {
      "@type": "proxy",
      server: this.server.trim(),
      port: this.port,
      type: this.tdProxyType,
    } as const;
  }

  /** Both lead to the same server, in the same way. */
  equals(other: ProxyConfig): boolean {
    return this.matchesTdProxy(other.tdProxy);
  }

  matchesTdProxy({ server, port, type }: td.proxy): boolean {
    const own: td.ProxyType = this.tdProxyType;
    const isEqual = (name: "username" | "password") =>
      (TdJson.str(type, name) ?? "") === (TdJson.str(own, name) ?? "");
    // TDLib gives a secret back in a form of its own.
    const secretOf = (object: td.ProxyType) => {
      const secret = TdJson.str(object, "secret") ?? "";
      return normalizeSecret(secret) ?? secret;
    };
    return (
      server === this.server.trim() &&
      port === this.port &&
      type["@type"] === own["@type"] &&
      isEqual("username") &&
      isEqual("password") &&
      secretOf(type) === secretOf(own)
    );
  }

  private get tdProxyType() {
    const { username, password, secret } = this;
    if (this.kind === "http")
      return { "@type": "proxyTypeHttp", username, password, http_only: false } as const;
    if (this.kind === "mtproto") return { "@type": "proxyTypeMtproto", secret } as const;
    return { "@type": "proxyTypeSocks5", username, password } as const;
  }
}

const kindOfTdType: Readonly<Record<td.ProxyType["@type"], ProxyKind>> = {
  proxyTypeHttp: "http",
  proxyTypeMtproto: "mtproto",
  proxyTypeSocks5: "socks5",
};

function kindOf(text: string | undefined): ProxyKind {
  return text === "http" || text === "mtproto" ? text : "socks5";
}
