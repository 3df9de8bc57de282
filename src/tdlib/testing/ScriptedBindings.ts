import { Deferred } from "../../base/Deferred.ts";
import type { TdBindings } from "../TdBindings.ts";
import { TdError } from "../TdError.ts";
import { TdJson } from "../TdJson.ts";
import type { TdFunctionName, TdObject, TdRequest } from "../TdObject.ts";

interface SentRequest {
  readonly clientId: number;
  readonly request: TdObject;
}

type Answer = (request: TdObject, clientId: number) => TdObject | Promise<TdObject>;

/**
 * The native library as a script, for tests: says what to answer, pushes updates, remembers what was
 * sent. Tagged requests without a scripted answer fail, with an error that names them.
 */
export class ScriptedBindings implements TdBindings {
  /** Everything that was sent, in order, without the tags. */
  readonly sent: SentRequest[] = [];
  hasSessionStrings = true;
  private readonly loss = new Deferred<Error>();
  readonly lost = this.loss.promise;
  private readonly held = new Map<number, Deferred<void>>();
  private readonly answers = new Map<string, Answer>();
  private readonly awaited = new Map<string, Deferred<TdObject>>();
  private deliver: ((text: string) => void) | null = null;
  private lastClientId = 0;

  /** An answer that never comes. */
  readonly never = (): Promise<never> => new Promise(() => {});

  /**
   * What requests of this type get from now on: an object, or a function of the request. An "error"
   * object or a thrown `TdError` fails the request. Returns the script, to chain calls.
   */
  answer<K extends TdFunctionName>(
    type: K,
    reply: TdObject | ((request: TdRequest<K>, clientId: number) => TdObject | Promise<TdObject>),
  ): this {
    this.answers.set(type, typeof reply === "function" ? (reply as unknown as Answer) : () => reply);
    return this;
  }

  /** Delivers an update at once, as the library would. */
  push(update: TdObject, clientId = 1): void {
    this.pushText(TdJson.encode({ ...update, "@client_id": clientId }));
  }

  pushText(text: string): void {
    if (!this.deliver) throw new Error("Nobody receives yet: start the client first");
    this.deliver(text);
  }

  /** The requests of one type that were sent so far, in order. */
  requests(type: TdFunctionName): TdObject[] {
    return this.sent.filter((entry) => entry.request["@type"] === type).map((entry) => entry.request);
  }

  /** The same, to one client. */
  sentTo(clientId: number, type: TdFunctionName): TdObject[] {
    const entries = this.sent.filter((entry) => entry.clientId === clientId);
    return entries.map(({ request }) => request).filter((request) => request["@type"] === type);
  }

  /** The "@type" of everything that was sent so far, in order. */
  get sentTypes(): unknown[] {
    return this.sent.map((entry) => entry.request["@type"]);
  }

  /** Resolves with the next request of this type. */
  nextRequest(type: TdFunctionName): Promise<TdObject> {
    const known = this.awaited.get(type) ?? new Deferred<TdObject>();
    this.awaited.set(type, known);
    return known.promise;
  }

  /** Forgets what was sent, so that a test reads only what follows. */
  clearSent(): void {
    this.sent.length = 0;
  }

  /** The library's process dies. */
  lose(reason = new Error("The library stopped")): void {
    this.loss.resolve(reason);
  }

  /** Keeps the client's database open until the returned function is called. */
  holdOpen(clientId: number): () => void {
    const closed = new Deferred<void>();
    this.held.set(clientId, closed);
    return () => closed.resolve();
  }

  createClientId(): number {
    this.lastClientId += 1;
    return this.lastClientId;
  }

  send(clientId: number, text: string): void {
    const { "@extra": tag, ...request } = JSON.parse(text) as TdObject;
    const type = String(request["@type"]);
    this.sent.push({ clientId, request });
    this.awaited.get(type)?.resolve(request);
    this.awaited.delete(type);
    void this.reply(type, request, clientId, tag);
  }

  async execute(text: string): Promise<string | null> {
    const request = JSON.parse(text) as TdObject;
    const answer = this.answers.get(String(request["@type"]));
    return answer ? TdJson.encode(await answer(request, 0)) : null;
  }

  receive(listener: (text: string) => void): void {
    this.deliver = listener;
  }

  async exportSessionString(_binlogPath: string, _apiId: number, _userId: number): Promise<string> {
    throw new Error("This test has no session string");
  }

  async importSessionString(_sessionString: string, _binlogPath: string): Promise<void> {}

  async whenClosed(clientId: number): Promise<void> {
    await this.held.get(clientId)?.promise;
  }

  private async reply(type: string, request: TdObject, clientId: number, tag: unknown): Promise<void> {
    const answer = this.answers.get(type);
    if (!answer && tag === undefined) return;
    let reply: TdObject;
    try {
      reply = answer
        ? await answer(request, clientId)
        : { "@type": "error", code: 404, message: `No answer is scripted for ${type}` };
    } catch (error) {
      if (!(error instanceof TdError)) throw error;
      reply = { "@type": "error", code: error.code, message: error.message };
    }
    // Never within the call that sent the request.
    await Promise.resolve();
    this.push(tag === undefined ? reply : { ...reply, "@extra": tag }, clientId);
  }
}
