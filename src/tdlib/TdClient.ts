import { Broadcast, type BroadcastView } from "../base/Broadcast.ts";
import type { TdBindings } from "./TdBindings.ts";
import { TdError } from "./TdError.ts";
import { TdJson } from "./TdJson.ts";
import type { TdFunctionName, TdObject, TdRequest } from "./TdObject.ts";
import { noUnread, type TdUnreadCounts, UnreadCounters } from "./UnreadCounters.ts";

interface PendingReply {
  resolve(reply: TdObject): void;
  reject(error: unknown): void;
}

/** The one object through which the whole program talks to TDLib. */
export class TdClient {
  private static instance: TdClient | null = null;

  static get shared(): TdClient {
    if (!TdClient.instance) throw new Error("TdClient is not installed yet");
    return TdClient.instance;
  }

  static install(client: TdClient): void {
    TdClient.instance = client;
  }

  activeClientId = 0;
  activeSlot = 0;

  private readonly pending = new Map<string, PendingReply>();
  private extraCounter = 0;
  private readonly updates = new Broadcast<TdObject>();
  private readonly changed = new Broadcast<void>();
  private readonly latestChatFolders = new Map<number, TdObject>();
  private readonly unread = new UnreadCounters(() => this.changed.add());
  private readonly clientBySlot = new Map<number, number>();

  constructor(private readonly bindings: TdBindings) {}

  /** Asks the active account; fails with `TdError` when TDLib refuses. No time limit of its own. */
  query<K extends TdFunctionName>(request: TdRequest<K>): Promise<TdObject> {
    return this.queryTo(request, this.activeClientId);
  }

  queryTo<K extends TdFunctionName>(request: TdRequest<K>, clientId: number): Promise<TdObject> {
    this.extraCounter += 1;
    const tag = `kestrum_${this.extraCounter}`;
    return new Promise((resolve, reject) => {
      this.pending.set(tag, { resolve, reject });
      this.bindings.send(clientId, TdJson.encode({ ...request, "@extra": tag }));
    });
  }

  /** Fire and forget: whatever TDLib answers arrives among the updates. */
  send<K extends TdFunctionName>(request: TdRequest<K>): void {
    this.sendTo(request, this.activeClientId);
  }

  private sendTo<K extends TdFunctionName>(request: TdRequest<K>, clientId: number): void {
    this.bindings.send(clientId, TdJson.encode(request as TdObject));
  }

  /** Runs one of TDLib's synchronous requests. */
  async execute<K extends TdFunctionName>(request: TdRequest<K>): Promise<TdObject | null> {
    const reply = await this.bindings.execute(TdJson.encode(request as TdObject));
    return reply === null ? null : (TdJson.decode(reply) ?? null);
  }

  /** The active account's updates, and the program's own (`emitLocalUpdate`). */
  subscribe(): BroadcastView<TdObject> {
    return this.updates;
  }

  /** The active account or an account's unread counts changed. */
  get changes(): BroadcastView<void> {
    return this.changed;
  }

  latestChatFoldersUpdate(): TdObject | null {
    return this.latestChatFolders.get(this.activeClientId) ?? null;
  }

  unreadCountsForSlot(slot: number): TdUnreadCounts {
    const clientId = this.clientBySlot.get(slot);
    return clientId === undefined ? noUnread : this.unread.of(clientId);
  }

  unreadCountsForActiveSlot(): TdUnreadCounts {
    return this.unreadCountsForSlot(this.activeSlot);
  }

  /** Gives subscribers an object made by the program, as if TDLib had sent it. Never from a listener. */
  emitLocalUpdate(update: TdObject): void {
    if (this.activeClientId !== 0) this.unread.applyLocalDelta(this.activeClientId, update);
    this.updates.add(update);
  }

  /** Handles one object from the library. */
  route(object: TdObject): void {
    const tag = object["@extra"];
    const waiting = typeof tag === "string" ? this.pending.get(tag) : undefined;
    if (waiting) {
      this.pending.delete(tag as string);
      if (object["@type"] === "error") waiting.reject(TdError.from(object));
      else waiting.resolve(object);
      return;
    }
    const clientId = TdJson.integer(object, "@client_id") ?? -1;
    if (object["@type"] === "updateChatFolders") this.latestChatFolders.set(clientId, object);
    this.unread.ingest(clientId, object);
    if (clientId === this.activeClientId) this.updates.add(object);
  }
}
