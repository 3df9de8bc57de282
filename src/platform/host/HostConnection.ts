/*
 * Carries calls to the host's services over one WebSocket and matches each answer to its caller by
 * a number. `open` sends the hello and, on a welcome, builds the connection, which takes over the
 * socket's handlers. From then on `receive` settles pending calls and passes on progress, wishes
 * for stream parts, network changes and the end of the session. When the socket closes, what is
 * still pending fails.
 */
import type {
  CancelledRequest,
  GivenPart,
  Hello,
  HostMessage,
  HostServiceName,
  HostServices,
  HttpOptions,
  HttpRequest,
  HttpResponse,
  ServiceRequest,
  SessionEnd,
  Welcome,
} from "../../../protocol/HostServices.ts";
import { packMessage, unpackMessage } from "../../../protocol/packMessage.ts";
import { Broadcast } from "../../base/Broadcast.ts";
import { Deferred } from "../../base/Deferred.ts";
import { HostStreams } from "./HostStreams.ts";

/** Another window has the program open. */
export class BusyError extends Error {
  override readonly name = "BusyError";
}

/** The page's session with the host: it lasts as long as the socket. */
export class HostConnection {
  /** Resolves once, with the reason, when the session is over; "broken" when nobody said why. */
  readonly ended: Promise<SessionEnd | "broken">;
  /**
   * The arrow reads the socket when a part is sent, not here, where the constructor's body hasn't
   * run yet.
   */
  readonly streams = new HostStreams((part) => this.send(part), this);
  readonly networkChanges = new Broadcast<void>();
  private readonly end = new Deferred<SessionEnd | "broken">();
  /**
   * Calls without an answer yet, by their number. A cancelled request stays until the host answers
   * or the socket closes.
   */
  private readonly pending = new Map<number, Deferred<unknown>>();
  private readonly followers = new Map<number, (fraction: number) => void>();
  /**
   * Counts up before use, so the first call has number 1.
   */
  private lastId = 0;

  private constructor(
    private readonly socket: WebSocket,
    readonly welcome: Welcome,
  ) {
    this.ended = this.end.promise;
    // Replaces the handlers that `open` had set, within the very event that brought the welcome,
    // so the next message already arrives here.
    socket.onmessage = ({ data }) => this.receive(unpackMessage(new Uint8Array(data)) as HostMessage);
    socket.onclose = () => {
      // Changes nothing after an `ended` message: the first reason stands.
      this.end.resolve("broken");
      // Nobody can answer these any more; without this their callers would wait for good.
      for (const waiting of this.pending.values()) waiting.reject(connectionLost());
      this.pending.clear();
    };
  }

  /** Fails with a `BusyError` when another window has the program and isn't to be replaced. */
  static open(hello: Hello): Promise<HostConnection> {
    const socket = new WebSocket(socketAddress("services"));
    // The default is a `Blob`, whose bytes can't be read synchronously as the handlers here do.
    socket.binaryType = "arraybuffer";
    return new Promise((resolve, reject) => {
      socket.onopen = () => socket.send(packMessage(hello));
      // When the host closes the socket after a "busy" or "ended" message, the promise is settled
      // already and keeps that more telling error.
      socket.onclose = () => reject(connectionLost());
      socket.onmessage = ({ data }) => {
        const message = unpackMessage(new Uint8Array(data)) as HostMessage;
        if ("welcome" in message) resolve(new HostConnection(socket, message.welcome));
        else if ("busy" in message) reject(new BusyError("The program is open in another window"));
        else if ("ended" in message) reject(new Error(message.ended));
      };
    });
  }

  /**
   * Doesn't throw when the socket isn't open, but returns a rejected promise, so callers have one
   * way of failing to handle.
   */
  call<K extends HostServiceName>(
    name: K,
    ...args: Parameters<HostServices[K]>
  ): ReturnType<HostServices[K]> {
    const answer = new Deferred<unknown>();
    if (this.socket.readyState === WebSocket.OPEN) {
      this.lastId += 1;
      this.pending.set(this.lastId, answer);
      this.send({ id: this.lastId, name, args });
    } else answer.reject(connectionLost());
    return answer.promise as ReturnType<HostServices[K]>;
  }

  /** Asks the web, and can be followed and given up meanwhile. */
  async request(request: HttpRequest, { onProgress, signal }: HttpOptions = {}): Promise<HttpResponse> {
    signal?.throwIfAborted();
    const answer = this.call("http.request", request);
    // `call` takes its number before it returns, so on an open socket this is the request's own.
    // An `await` in between could let another call count on.
    const id = this.lastId;
    const cancel = () => {
      this.send({ cancelled: id });
      // The caller is freed at once with the signal's reason. An answer that still comes finds the
      // promise settled and changes nothing.
      this.pending.get(id)?.reject(signal?.reason);
    };
    signal?.addEventListener("abort", cancel);
    if (onProgress) this.followers.set(id, onProgress);
    try {
      return await answer;
    } finally {
      // The signal may outlive the request: a later abort would cancel a number that is done with.
      signal?.removeEventListener("abort", cancel);
      this.followers.delete(id);
    }
  }

  private send(message: ServiceRequest | GivenPart | CancelledRequest): void {
    if (this.socket.readyState === WebSocket.OPEN) this.socket.send(packMessage(message));
  }

  private receive(message: HostMessage): void {
    if ("ended" in message) this.end.resolve(message.ended);
    if ("wanted" in message) void this.streams.give(message.wanted);
    if ("networkChanged" in message) this.networkChanges.add();
    if ("progress" in message) this.followers.get(message.progress)?.(message.fraction);
    if ("unwanted" in message) this.streams.forget(message.unwanted);
    // What follows is for answers; the other messages carry no `id`.
    if (!("id" in message)) return;
    const waiting = this.pending.get(message.id);
    this.pending.delete(message.id);
    if ("error" in message) waiting?.reject(new Error(message.error));
    else waiting?.resolve(message.result);
  }
}

/**
 * Resolves the name against the page's base, so the folder is kept: under `/secret/home/`,
 * "services" leads to `/secret/home/services`.
 */
export function socketAddress(name: string): string {
  const address = new URL(name, document.baseURI);
  address.protocol = "ws:";
  return address.href;
}

function connectionLost(): Error {
  return new Error("The connection to the program's host is lost");
}
