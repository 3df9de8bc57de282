import { Broadcast, type BroadcastView } from "../../src/base/Broadcast.ts";
import { TdError } from "../../src/tdlib/TdError.ts";
import type { TdAnswer, TdFunctionName, TdObject, TdRequest } from "../../src/tdlib/TdObject.ts";
import { asTd } from "../../src/tdlib/testing/asTd.ts";
import type { ClientHub } from "./ClientHub.ts";

const defaultLimitMs = 60_000;

interface Waiting {
  fits(object: TdObject): boolean;
  resolve(object: TdObject): void;
  reject(error: Error): void;
}

/** One TDLib client on one database directory, over the real library or the simulator. */
export class TestClient {
  private clientId = 0;
  private lastTag = 0;
  private unread: TdObject[] = [];
  private waiting: Waiting[] = [];
  private readonly all = new Broadcast<TdObject>();
  /** Set when the library is gone: nothing will come any more. */
  private failure: Error | null = null;

  constructor(
    private readonly hub: ClientHub,
    readonly directory: string,
  ) {}

  /** All updates that nobody was given yet. */
  takeUpdates(): TdObject[] {
    const updates = this.unread;
    this.unread = [];
    return updates;
  }

  /** Every update, whoever else takes it. */
  get updates(): BroadcastView<TdObject> {
    return this.all;
  }

  get databaseFile(): string {
    return `${this.directory}/td.binlog`;
  }

  /** Opens the directory; the answer is the first authorization state after that. */
  async start(): Promise<TdObject> {
    this.unread = [];
    this.clientId = this.hub.open({
      receive: (object) => this.receive(object),
      fail: (error) => this.fail(error),
    });
    await this.query({
      "@type": "setTdlibParameters",
      use_test_dc: false,
      database_directory: this.directory,
      files_directory: `${this.directory}/files`,
      use_file_database: true,
      use_chat_info_database: true,
      use_message_database: true,
      use_secret_chats: true,
      api_id: 12345,
      api_hash: "0123456789abcdef0123456789abcdef",
      system_language_code: "en",
      device_model: "Test",
      system_version: "1",
      application_version: "1.0",
    });
    return this.query({ "@type": "getAuthorizationState" });
  }

  /** Fails with `TdError` when TDLib refuses, and when no answer comes in time. */
  async query<K extends TdFunctionName>(
    request: TdRequest<K>,
    limitMs = defaultLimitMs,
  ): Promise<TdAnswer<K>> {
    this.lastTag += 1;
    const tag = `test${this.lastTag}`;
    this.hub.send(this.clientId, { ...request, "@extra": tag });
    const answer = await this.wait((object) => object["@extra"] === tag, request["@type"], limitMs);
    if (answer["@type"] === "error") throw TdError.from(asTd(answer));
    const { "@extra": _tag, "@client_id": _client, ...reply } = answer;
    return reply as TdAnswer<K>;
  }

  /** The next update that fits, also one that came earlier and that nobody was given yet. */
  async nextUpdate(fits: (update: TdObject) => boolean, limitMs = defaultLimitMs): Promise<TdObject> {
    const at = this.unread.findIndex(fits);
    const [found] = at < 0 ? [] : this.unread.splice(at, 1);
    const isFittingUpdate = (object: TdObject) => object["@extra"] === undefined && fits(object);
    return found ?? this.wait(isFittingUpdate, "an update", limitMs);
  }

  async restart(): Promise<TdObject> {
    await this.close();
    return this.start();
  }

  async close(): Promise<void> {
    await this.query({ "@type": "close" });
    await this.nextUpdate(
      (update) =>
        (update.authorization_state as TdObject | undefined)?.["@type"] === "authorizationStateClosed",
    );
  }

  private wait(fits: Waiting["fits"], what: string, limitMs: number): Promise<TdObject> {
    if (this.failure) return Promise.reject(this.failure);
    return new Promise((resolve, reject) => {
      const entry = { fits, resolve, reject };
      this.waiting.push(entry);
      const timer = setTimeout(() => {
        this.forget(entry);
        reject(new Error(`Nothing came for ${what} within ${limitMs} ms`));
      }, limitMs);
      entry.resolve = (object) => {
        clearTimeout(timer);
        resolve(object);
      };
      entry.reject = (error) => {
        clearTimeout(timer);
        reject(error);
      };
    });
  }

  private receive(object: TdObject): void {
    if (object["@extra"] === undefined) this.all.add(object);
    const entry = this.waiting.find(({ fits }) => fits(object));
    if (entry) {
      this.forget(entry);
      entry.resolve(object);
    } else if (object["@extra"] === undefined) {
      this.unread.push(object);
    }
  }

  private forget(entry: Waiting): void {
    this.waiting = this.waiting.filter((other) => other !== entry);
  }

  private fail(error: Error): void {
    this.failure = error;
    const waiting = this.waiting;
    this.waiting = [];
    for (const entry of waiting) entry.reject(error);
  }
}
