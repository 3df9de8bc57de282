import { ChangeNotifier } from "../../base/ChangeNotifier.ts";
import type { Proxies } from "../../tdlib/connection/Proxies.ts";
import { ProxyConfig, type ProxyKind } from "../../tdlib/connection/ProxyConfig.ts";
import { parseProxy } from "../../tdlib/connection/parseProxy.ts";

export interface ProxyFields {
  readonly kind: ProxyKind;
  readonly server: string;
  readonly port: string;
  readonly username: string;
  readonly password: string;
  readonly secret: string;
}

/** The form for one proxy: a new one, or one of the user's. */
export class ProxyEditState extends ChangeNotifier {
  fields: ProxyFields;
  isSaving = false;

  constructor(
    private readonly proxies: Proxies,
    private readonly edited: ProxyConfig | undefined,
  ) {
    super();
    const { kind, server, port, username, password, secret } = edited ?? new ProxyConfig();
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
    const { proxy, edited, proxies } = this;
    if (proxy) await this.work(() => (edited ? proxies.replace(edited, proxy) : proxies.use(proxy)));
  }

  async delete(): Promise<void> {
    const { edited, proxies } = this;
    if (edited) await this.work(() => proxies.remove(edited));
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
