import type { TextBlocker } from "../../chat/model/ChatModelServices.ts";
import type { TdClient } from "../../tdlib/TdClient.ts";
import { ChatStore } from "./ChatStore.ts";

/** The chats of every account that is signed in, also of those that aren't active. */
export class ChatStores {
  private static instance: ChatStores | null = null;

  static get shared(): ChatStores {
    if (!ChatStores.instance) throw new Error("ChatStores are not installed yet");
    return ChatStores.instance;
  }

  /** Must happen before TDLib starts: it tells most things only once. */
  static install(client: TdClient, blocker: TextBlocker): void {
    ChatStores.instance = new ChatStores(client, blocker);
  }

  private readonly stores = new Map<number, ChatStore>();

  constructor(
    private readonly client: TdClient,
    private readonly blocker: TextBlocker,
  ) {
    client.accountUpdates().listen(({ clientId, update }) => this.of(clientId).apply(update));
  }

  /** The chats of the active account. */
  get active(): ChatStore {
    return this.of(this.client.activeClientId);
  }

  private of(clientId: number): ChatStore {
    const known = this.stores.get(clientId);
    if (known) return known;
    this.dropClosed();
    const store = new ChatStore(this.client, clientId, this.blocker);
    this.stores.set(clientId, store);
    return store;
  }

  private dropClosed(): void {
    const { client } = this;
    const open = new Set(client.configuredSlots.map((slot) => client.clientId(slot)));
    for (const [clientId, store] of this.stores) {
      if (open.has(clientId)) continue;
      this.stores.delete(clientId);
      store.dispose();
    }
  }
}
