/*
 * Speaks to Telegram's library through a WebSocket, in lines of text. A request goes out as the
 * client's number and its text, a call as `#`, a counter and JSON. Incoming lines pass through
 * `Slices` to `handle`, which settles the call that a `#` line answers and delivers any other line
 * to the listener. Once the socket closes, the lines that had arrived are worked off first; then
 * open calls fail and `lost` resolves.
 */
import { LineGatherer } from "../../../protocol/LineGatherer.ts";
import {
  closedClientId,
  isAnswer,
  type TdCallAnswer,
  type TdCallMessage,
  type TdCallName,
  type TdCalls,
} from "../../../protocol/tdSocket.ts";
import { Deferred } from "../../base/Deferred.ts";
import { reportError } from "../../base/reportError.ts";
import { delay } from "../../base/timing.ts";
import type { TdBindings } from "../../tdlib/TdBindings.ts";
import { type HostConnection, socketAddress } from "./HostConnection.ts";
import { Slices } from "./Slices.ts";

/**
 * The longest that `whenClosed` waits for a client's database.
 */
const closeLimitMs = 10_000;
/**
 * How long `lose` pauses between looks at whether the arrived lines are worked off.
 */
const sliceWaitMs = 10;

/** The library over the socket that the host handed to its process. */
export class SocketTdBindings implements TdBindings {
  readonly lost: Promise<Error>;
  readonly hasSessionStrings: boolean;

  private readonly loss = new Deferred<Error>();
  private readonly lines = new Slices<string>((line) => this.handle(line), isAnswer);
  /**
   * By the head of their line, such as `#3`, with which the answer begins too.
   */
  private readonly calls = new Map<string, Deferred<unknown>>();
  /** Of each client that was used: settles when its database is closed. */
  private readonly closing = new Map<number, Deferred<void>>();
  private readonly outgoing = new LineGatherer(
    (lines) => this.socket.send(lines),
    // Not in the next task: a page that is being built would keep it waiting.
    (flush) => (this.isLeaving ? flush() : queueMicrotask(flush)),
  );
  /** The page is being closed or loaded anew: nothing else may come to run. */
  private isLeaving = false;
  private lastClientId = 0;
  private lastCall = 0;
  /**
   * Drops lines until `receive` sets a listener, so that has to happen before the first request is
   * sent.
   */
  private deliver: (text: string) => void = () => {};
  /**
   * Set as soon as the socket closes. From then on requests are dropped and calls rejected.
   */
  private lossReason: Error | null = null;

  private constructor(
    private readonly socket: WebSocket,
    connection: HostConnection,
  ) {
    this.hasSessionStrings = connection.welcome.hasSessionStrings;
    this.lost = this.loss.promise;
    // One message may hold several lines; `Slices` decides how many of them are handled at a time.
    socket.onmessage = ({ data }) => this.lines.add((data as string).split("\n"));
    socket.onclose = () => this.lose(new Error("The connection to Telegram's library is lost"));
    // Before others hear of it, who may have something to save.
    const leave = () => {
      // Set before the flush, so that whatever is added from here on goes out at once instead of
      // waiting for a microtask.
      this.isLeaving = true;
      this.outgoing.flush();
    };
    globalThis.addEventListener?.("pagehide", leave, { capture: true });
  }

  /**
   * Needs the session number from the host's welcome, so the connection to the host comes first.
   */
  static open(connection: HostConnection): Promise<SocketTdBindings> {
    const socket = new WebSocket(socketAddress(`td?session=${connection.welcome.sessionId}`));
    return new Promise((resolve, reject) => {
      socket.onopen = () => resolve(new SocketTdBindings(socket, connection));
      socket.onclose = () => reject(new Error("Telegram's library can't be reached"));
    });
  }

  createClientId(): number {
    // The library counts its clients from 1, and each page has one of its own.
    this.lastClientId += 1;
    return this.lastClientId;
  }

  send(clientId: number, request: string): void {
    // Without an error: whoever sends learns of the loss from `lost`.
    if (this.lossReason) return;
    // The first request marks a client as used; from then on `whenClosed` has something to wait
    // for.
    if (!this.closing.has(clientId)) this.closing.set(clientId, new Deferred());
    this.outgoing.add(`${clientId} ${request}`);
  }

  execute(request: string): Promise<string | null> {
    return this.call("execute", request);
  }

  /**
   * There is one listener: a second call replaces the first.
   */
  receive(listener: (text: string) => void): void {
    this.deliver = listener;
  }

  exportSessionString(binlogPath: string, apiId: number, userId: number): Promise<string> {
    return this.call("exportSessionString", binlogPath, apiId, userId);
  }

  importSessionString(sessionString: string, binlogPath: string): Promise<void> {
    return this.call("importSessionString", sessionString, binlogPath);
  }

  /**
   * Returns at once for a client that never sent anything. Otherwise it waits until the database
   * is closed, the socket is lost or the limit has passed.
   */
  async whenClosed(clientId: number): Promise<void> {
    const closed = this.closing.get(clientId);
    if (closed) await Promise.race([closed.promise, delay(closeLimitMs)]);
  }

  /**
   * The second call, if it is `execute`, goes out as `#2 {"call":"execute","args":[…]}`, and the
   * line that answers it begins with `#2` and a space.
   */
  private call<K extends TdCallName>(
    call: K,
    ...args: Parameters<TdCalls[K]>
  ): Promise<ReturnType<TdCalls[K]>> {
    if (this.lossReason) return Promise.reject(this.lossReason);
    this.lastCall += 1;
    const answer = new Deferred<unknown>();
    const head = `#${this.lastCall}`;
    this.calls.set(head, answer);
    this.outgoing.add(`${head} ${JSON.stringify({ call, args } satisfies TdCallMessage)}`);
    return answer.promise as Promise<ReturnType<TdCalls[K]>>;
  }

  private handle(line: string): void {
    if (line.startsWith("#")) {
      this.settle(line);
      return;
    }
    // An error that escaped here would leave `Slices` marked as busy, and no later line would be
    // handled.
    try {
      this.deliver(line);
    } catch (error) {
      reportError(error);
    }
    // After the delivery, so the listener has seen the closing before `whenClosed` lets anybody go
    // on.
    const closed = closedClientId(line);
    if (closed !== undefined) this.closing.get(closed)?.resolve();
  }

  private settle(line: string): void {
    // The first space ends the head; later ones belong to the JSON.
    const split = line.indexOf(" ");
    const head = line.slice(0, split);
    const answer: TdCallAnswer = JSON.parse(line.slice(split + 1));
    const call = this.calls.get(head);
    this.calls.delete(head);
    if ("error" in answer) call?.reject(new Error(answer.error));
    else call?.resolve(answer.result);
  }

  private async lose(reason: Error): Promise<void> {
    // First of all, so that no new call joins while the rest is worked off.
    this.lossReason = reason;
    // What had arrived before still counts.
    while (!this.lines.isEmpty) await delay(sliceWaitMs);
    for (const call of this.calls.values()) call.reject(reason);
    // Nobody will report these as closed any more; this spares `whenClosed` the full limit.
    for (const closed of this.closing.values()) closed.resolve();
    this.loss.resolve(reason);
  }
}
