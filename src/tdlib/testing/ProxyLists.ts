import type { addedProxy, proxy$Input } from "../../../protocol/generated/td.ts";
import type { TdFunctionName, TdObject, TdRequest } from "../TdObject.ts";
import { asTd } from "./asTd.ts";
import type { ScriptedBindings } from "./ScriptedBindings.ts";

const ok: TdObject = { "@type": "ok" };
const refusal = (message: string): TdObject => ({ "@type": "error", code: 400, message });

/** TDLib's lists of proxies, one for each client, for tests. They outlive the script that answers from them. */
export class ProxyLists {
  /** TDLib refuses it. */
  static readonly refused = "refused.example";
  /** Called with the server of the proxy that a client goes through from now on, or "". */
  onSwitch = (_server: string, _clientId: number): void => {};
  private readonly lists = new Map<number, readonly addedProxy[]>();
  private lastId = 0;

  /** `wait` may hold an answer back. */
  script(library: ScriptedBindings, wait: (clientId: number) => Promise<void> = async () => {}): void {
    const answer = <K extends TdFunctionName>(
      type: K,
      reply: (request: TdRequest<K>, clientId: number) => TdObject,
    ) =>
      library.answer(type, async (request, clientId) => {
        const result = reply(request, clientId);
        await wait(clientId);
        return result;
      });
    answer("getProxies", (_, clientId) => ({ "@type": "addedProxies", proxies: this.listed(clientId) }));
    answer("addProxy", ({ proxy, enable }, clientId) => {
      if (proxy!.server === ProxyLists.refused) return refusal("Wrong proxy");
      return this.add(clientId, proxy!, enable);
    });
    answer("enableProxy", ({ proxy_id }, clientId) => this.switch(clientId, proxy_id!));
    answer("disableProxy", (_, clientId) => this.switch(clientId, 0));
    answer("removeProxy", ({ proxy_id }, clientId) => {
      const list = this.listed(clientId);
      const left = list.filter(({ id }) => id !== proxy_id);
      this.lists.set(clientId, left);
      return left.length < list.length ? ok : refusal("Unknown proxy identifier");
    });
  }

  add(clientId: number, proxy: proxy$Input, isEnabled = false): TdObject {
    const list = this.listed(clientId);
    const same = list.find((other) => JSON.stringify(other.proxy) === JSON.stringify(proxy));
    this.lastId += 1;
    const id = same?.id ?? this.lastId;
    const added = asTd<addedProxy>({ "@type": "addedProxy", id, is_enabled: false, proxy });
    if (!same) this.lists.set(clientId, [...list, added]);
    if (isEnabled) this.switch(clientId, id);
    return added;
  }

  /** The servers, by name; the one that is on in brackets. */
  of(clientId: number): string {
    const list = [...this.listed(clientId)].sort((a, b) => (a.proxy.server < b.proxy.server ? -1 : 1));
    return list.map(({ proxy, is_enabled }) => (is_enabled ? `[${proxy.server}]` : proxy.server)).join(" ");
  }

  private listed(clientId: number): readonly addedProxy[] {
    return this.lists.get(clientId) ?? [];
  }

  private switch(clientId: number, id: number): TdObject {
    const list = this.listed(clientId).map((entry) => ({ ...entry, is_enabled: entry.id === id }));
    this.lists.set(clientId, list);
    this.onSwitch(list.find((entry) => entry.is_enabled)?.proxy.server ?? "", clientId);
    return ok;
  }
}
