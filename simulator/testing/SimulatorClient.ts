import type * as td from "../../protocol/generated/td.ts";
import { createSimulator } from "../createSimulator.ts";
import type { SimulatorOptions } from "../SimulatorOptions.ts";

type Result<K extends td.$FunctionName> = td.$FunctionResultByName[K];
type Update<T extends td.Update["@type"]> = Extract<td.Update, { "@type": T }>;

/** One account of a simulator of its own, for tests that look at what TDLib would say. */
export class SimulatorClient {
  readonly faults: string[] = [];
  readonly updates: td.Update[] = [];
  private readonly library;
  private readonly clientId: number;
  private readonly waiting = new Map<string, (object: { "@type": string }) => void>();
  private readonly watchers = new Set<(update: td.Update) => void>();
  private extra = 0;

  constructor(options: SimulatorOptions = {}) {
    // The options are spread last, so a caller's own onFault takes the place of this one and
    // faults then stays empty.
    this.library = createSimulator({ onFault: (fault) => this.faults.push(fault), ...options });
    this.clientId = this.library.createClientId();
    this.library.onReceive((text) => {
      const object = JSON.parse(text);
      const waiting = this.waiting.get(object["@extra"]);
      if (waiting) return waiting(object);
      // Kept before the watchers run, so code that they wake finds the update in all as well.
      this.updates.push(object);
      for (const watcher of this.watchers) watcher(object);
    });
  }

  static async signedIn(options: SimulatorOptions = {}): Promise<SimulatorClient> {
    const client = new SimulatorClient(options);
    await client.start();
    return client;
  }

  async start(directory = "/db"): Promise<void> {
    await this.ask("setTdlibParameters", { database_directory: directory, api_id: 1, api_hash: "hash" });
    await this.until("updateConnectionState", ({ state }) => state["@type"] === "connectionStateReady");
  }

  /** The reply; fails with the words of an error. */
  ask<K extends td.$FunctionName>(
    name: K,
    fields: Omit<td.$FunctionInputByName[K], "@type">,
  ): Promise<Result<K>> {
    this.extra += 1;
    const extra = String(this.extra);
    return new Promise((resolve, reject) => {
      this.waiting.set(extra, (object) => {
        this.waiting.delete(extra);
        if (object["@type"] === "error") reject(new Error((object as td.error).message));
        else resolve(object as Result<K>);
      });
      // The waiter is in place before the request leaves, so even a reply within send would find
      // it. Name and number come after the fields and can't be overwritten by them.
      this.library.send(this.clientId, JSON.stringify({ ...fields, "@type": name, "@extra": extra }));
    });
  }

  /** A page of a chat's history. */
  async history(fields: Omit<td.getChatHistory, "@type">): Promise<td.message[]> {
    const { messages } = await this.ask("getChatHistory", fields);
    return messages.filter((message) => message !== null);
  }

  all<T extends td.Update["@type"]>(type: T): Update<T>[] {
    return this.updates.filter((update): update is Update<T> => update["@type"] === type);
  }

  /** The first update of this kind that fits, past or to come. */
  until<T extends td.Update["@type"]>(
    type: T,
    fits: (update: Update<T>) => boolean = () => true,
  ): Promise<Update<T>> {
    const known = this.all(type).find(fits);
    if (known) return Promise.resolve(known);
    return new Promise((resolve) => {
      const watch = (update: td.Update) => {
        if (update["@type"] !== type || !fits(update as Update<T>)) return;
        // Removing a watcher while the set is being walked is allowed in JavaScript; the remaining
        // watchers still get the update.
        this.watchers.delete(watch);
        resolve(update as Update<T>);
      };
      this.watchers.add(watch);
    });
  }

  close(): void {
    this.library.close();
  }
}
