import type { error } from "../../protocol/generated/td.ts";
import { Deferred } from "../base/Deferred.ts";
import type { TdBindings } from "./TdBindings.ts";
import { TdError } from "./TdError.ts";
import { TdJson } from "./TdJson.ts";
import { TdLostError } from "./TdLostError.ts";
import type { TdAnswer, TdFunctionName, TdObject, TdRequest } from "./TdObject.ts";
import type { TdUpdate } from "./TdUpdate.ts";

type Received = (TdUpdate | error) & { readonly "@extra"?: string };

/** Sends requests and matches the replies to them, by tag. */
export class TdRequests {
  private readonly pending = new Map<string, Deferred<TdObject>>();
  private counter = 0;
  private lostError: TdLostError | null = null;

  constructor(private readonly bindings: TdBindings) {}

  query<K extends TdFunctionName>(request: TdRequest<K>, clientId: number): Promise<TdAnswer<K>> {
    if (this.lostError) return Promise.reject(this.lostError);
    this.counter += 1;
    const tag = `kestrum_${this.counter}`;
    const text = TdJson.encode({ ...request, "@extra": tag });
    const reply = new Deferred<TdObject>();
    // Filed before the request goes out, so that even a reply that came during `send` would find
    // it.
    this.pending.set(tag, reply);
    this.bindings.send(clientId, text);
    return reply.promise as Promise<unknown> as Promise<TdAnswer<K>>;
  }

  send<K extends TdFunctionName>(request: TdRequest<K>, clientId: number): void {
    this.bindings.send(clientId, TdJson.encode(request));
  }

  /** Hands a reply to whoever waits for it; false when the object is no such reply. */
  settle(object: Received): boolean {
    const tag = object["@extra"];
    const reply = tag && this.pending.get(tag);
    // Updates have no tag, and a tag counts only once: the caller then handles the object as an
    // update.
    if (!reply) return false;
    this.pending.delete(tag);
    if (object["@type"] === "error") reply.reject(TdError.from(object));
    else reply.resolve(object);
    return true;
  }

  /** Fails everything under way and everything asked from now on. */
  lose(reason: Error): void {
    if (this.lostError) return;
    // Set before the rejections, so that whoever asks again on failure is refused at once instead
    // of waiting for good.
    this.lostError = new TdLostError(reason.message, { cause: reason });
    const waiting = [...this.pending.values()];
    this.pending.clear();
    for (const reply of waiting) reply.reject(this.lostError);
  }
}
