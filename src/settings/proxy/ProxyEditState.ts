import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import { withTimeout } from "../../base/timing.ts";
import { ProxyConfig, type ProxyKind } from "../../tdlib/connection/ProxyConfig.ts";
import { parseProxy } from "../../tdlib/connection/parseProxy.ts";
import {
  type ListedProxy,
  type ProxyClient,
  requestLimitMs,
  turnOffProxy,
  turnOnProxy,
} from "./proxyRequests.ts";

export interface ProxyFields {
  readonly kind: ProxyKind;
  readonly server: string;
  readonly port: string;
  readonly username: string;
  readonly password: string;
  readonly secret: string;
}

/** The form for one proxy: a new one, or one of TDLib's list. */
export class ProxyEditState extends ChangeNotifier {
  fields: ProxyFields;
  isSaving = false;

  constructor(
    private readonly client: ProxyClient,
    private readonly listed: ListedProxy | undefined,
    private readonly fromLogin: boolean,
  ) {
    super();
    const { kind, server, port, username, password, secret } = listed?.proxy ?? new ProxyConfig();
    this.fields = { kind, server, port: port > 0 ? String(port) : "", username, password, secret };
  }

  set(fields: Partial<ProxyFields>): void {
    this.fields = { ...this.fields, ...fields };
    this.notifyListeners();
  }

  /** Null as long as something is missing or can't be right. */
  get proxy(): ProxyConfig | null {
    return parseProxy(this.fields);
  }

  /** A new proxy is turned on at once; a changed one stays as it was, on or off. */
  async save(): Promise<void> {
    const { proxy, listed, client } = this;
    if (!proxy) return;
    await this.work(async () => {
      if (listed && listed.id !== 0) {
        const { id, isEnabled } = listed;
        const request = {
          "@type": "editProxy",
          proxy_id: id,
          proxy: proxy.tdProxy,
          enable: isEnabled,
        } as const;
        await withTimeout(client.query(request), requestLimitMs);
        if (!isEnabled) return;
        await ProxyConfig.save(proxy);
        // The other accounts have lists of their own.
        await client.applySavedProxy();
        return;
      }
      await turnOnProxy(client, proxy, this.fromLogin);
    });
  }

  async delete(): Promise<void> {
    const { listed, client } = this;
    if (!listed) return;
    await this.work(async () => {
      // Else the next start would add it again.
      if (listed.isEnabled) await turnOffProxy(client);
      if (listed.id !== 0)
        await withTimeout(client.query({ "@type": "removeProxy", proxy_id: listed.id }), requestLimitMs);
    });
  }

  private async work(act: () => Promise<void>): Promise<void> {
    this.isSaving = true;
    this.notifyListeners();
    try {
      await act();
    } finally {
      this.isSaving = false;
      this.notifyListeners();
    }
  }
}
