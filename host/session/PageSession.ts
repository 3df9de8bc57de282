import { randomUUID } from "node:crypto";
import type { IncomingMessage } from "node:http";
import type { Socket } from "node:net";
import type { WebSocket } from "ws";
import type {
  CancelledRequest,
  GivenPart,
  HostMessage,
  HostServices,
  HttpOptions,
  ReadablePart,
  ServiceRequest,
  SessionEnd,
} from "../../protocol/HostServices.ts";
import { packMessage, unpackMessage } from "../../protocol/packMessage.ts";
import type { LibraryProcess } from "./LibraryProcess.ts";
import { watchNetwork } from "./watchNetwork.ts";

/** In the words of the socket's protocol. */
const malformedCode = 1007;
/** How long a window has to show that it still lives, when another one wants the program. */
const aliveLimitMs = 2000;

/** One window's run of the program, from its first message until its socket ends. */
export class PageSession {
  readonly id = randomUUID();
  readonly ended: Promise<void>;
  private isAttached = false;
  private readonly wanted = new Map<number, (part: ReadablePart | null) => void>();
  private lastWanted = 0;
  /** Requests to the web under way. */
  private readonly requests = new Map<number, AbortController>();

  constructor(
    private readonly socket: WebSocket,
    private readonly library: LibraryProcess,
    private readonly services: HostServices,
    onServing: (work: Promise<void>) => void,
  ) {
    socket.on("message", (data: Buffer) => onServing(this.serve(data)));
    void library.ended.then(async () => this.end((await library.hasRoom()) ? "libraryStopped" : "diskFull"));
    const leaveNetwork = watchNetwork(() => sendTo(socket, { networkChanged: true }));
    this.ended = new Promise<void>((resolve) => socket.once("close", resolve)).then(() => {
      leaveNetwork();
      for (const give of this.wanted.values()) give(null);
      for (const request of this.requests.values()) request.abort();
      return library.end();
    });
  }

  /** The page opens its way to the library, once. */
  attachLibrary(request: IncomingMessage, socket: Socket, head: Buffer): boolean {
    if (this.isAttached) return false;
    this.isAttached = true;
    this.library.attach(request, socket, head);
    return true;
  }

  /** Asks the page, which loads it if need be, where a file's bytes lie; null when they don't come. */
  wantPart(stream: string, start: number, end: number, signal: AbortSignal): Promise<ReadablePart | null> {
    if (this.socket.readyState !== this.socket.OPEN || signal.aborted) return Promise.resolve(null);
    this.lastWanted += 1;
    const id = this.lastWanted;
    return new Promise((resolve) => {
      const forget = () => {
        sendTo(this.socket, { unwanted: id });
        give(null);
      };
      const give = (part: ReadablePart | null) => {
        this.wanted.delete(id);
        signal.removeEventListener("abort", forget);
        resolve(part);
      };
      this.wanted.set(id, give);
      signal.addEventListener("abort", forget);
      sendTo(this.socket, { wanted: { id, stream, start, end } });
    });
  }

  /** A page that was closed or reloaded answers by closing, so this never takes it for alive. */
  isAlive(): Promise<boolean> {
    return new Promise((resolve) => {
      this.socket.once("pong", () => resolve(true));
      this.socket.once("close", () => resolve(false));
      setTimeout(() => resolve(false), aliveLimitMs);
      if (this.socket.readyState === this.socket.OPEN) this.socket.ping();
      else resolve(false);
    });
  }

  /** Tells the page why, and resolves when the accounts are closed. */
  end(reason: SessionEnd): Promise<void> {
    if (this.socket.readyState === this.socket.OPEN) {
      sendTo(this.socket, { ended: reason });
      this.socket.close();
      // A page that hangs doesn't answer the farewell.
      setTimeout(() => this.socket.terminate(), 1000).unref();
    } else this.socket.terminate();
    return this.ended;
  }

  private async serve(data: Uint8Array): Promise<void> {
    const message = readMessage<ServiceRequest | GivenPart | CancelledRequest>(this.socket, data);
    if (!message) return;
    if ("given" in message) {
      this.wanted.get(message.given)?.(message.part);
      return;
    }
    if ("cancelled" in message) {
      this.requests.get(message.cancelled)?.abort();
      return;
    }
    const { id, name, args } = message;
    try {
      if (!Object.hasOwn(this.services, name)) throw new Error(`The host has no service "${name}"`);
      const service = this.services[name] as (...args: readonly unknown[]) => Promise<unknown>;
      const given = name === "http.request" ? [args[0], this.followRequest(id)] : args;
      sendTo(this.socket, { id, result: (await service(...given)) ?? null });
    } catch (error) {
      sendTo(this.socket, { id, error: error instanceof Error ? error.message : String(error) });
    } finally {
      this.requests.delete(id);
    }
  }

  private followRequest(id: number): HttpOptions {
    const request = new AbortController();
    this.requests.set(id, request);
    return {
      signal: request.signal,
      onProgress: (fraction) => sendTo(this.socket, { progress: id, fraction }),
    };
  }
}

/** What the page sent. Null when it is no message of ours, and then its socket is closed. */
export function readMessage<T extends object>(socket: WebSocket, data: Uint8Array): T | null {
  try {
    const message = unpackMessage(data);
    if (typeof message === "object" && message !== null) return message as T;
  } catch {
    // Said below.
  }
  console.error("The page sent a message that can't be read");
  socket.close(malformedCode);
  return null;
}

export function sendTo(socket: WebSocket, message: HostMessage): void {
  if (socket.readyState === socket.OPEN) socket.send(packMessage(message));
}
