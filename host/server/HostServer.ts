/*
 * Listens on the loopback address, checks who is asking, and passes requests on by their path to
 * the functions that send page files, received files, streams and films or take in uploads. A
 * browser comes in through "/open", where its code is traded for a cookie and a redirect to the
 * base path; below that path the cookie is required. Socket upgrades take a separate way, because
 * Node.js gives them no response object. An instance exists only once the server listens, since
 * the guard compares hosts and origins with the actual port.
 */
import { createServer, type IncomingMessage, type Server, type ServerResponse } from "node:http";
import type { AddressInfo, Socket } from "node:net";
import { WebSocketServer } from "ws";
import type { DataDirectory } from "../DataDirectory.ts";
import type { Films } from "../films/Films.ts";
import type { SessionKeeper } from "../session/SessionKeeper.ts";
import { AccessGuard } from "./AccessGuard.ts";
import { EntryPage } from "./EntryPage.ts";
import { partSource } from "./partSource.ts";
import { commonHeaders, pagePermissions, pagePolicy, receivedFileHeaders } from "./securityHeaders.ts";
import { sendFile } from "./sendFile.ts";
import { sendStream } from "./sendStream.ts";
import { pageFile, servedFile } from "./servedFiles.ts";
import { takeIn } from "./takeIn.ts";

/** The program's page, its files and its sockets, on this machine's own address only. */
export class HostServer {
  private readonly guard: AccessGuard;
  private readonly entryPage: EntryPage;
  /**
   * With noServer, a socket gets its handshake only when openSocket asks for it, after the guard's
   * check. A message above 512 MiB ends its connection.
   */
  private readonly sockets = new WebSocketServer({ noServer: true, maxPayload: 512 * 1024 * 1024 });

  private constructor(
    private readonly server: Server,
    readonly port: number,
    private readonly pageFolder: string,
    private readonly data: DataDirectory,
    private readonly sessions: SessionKeeper,
    private readonly films: Films,
    private readonly frameSource: string,
  ) {
    this.guard = new AccessGuard(port, data.name);
    this.entryPage = new EntryPage(data.entryPage);
    server.on("request", (request, response) => {
      // A rejection that nobody catches would end the process. The headers may be out already, so
      // the connection is cut instead of answered.
      this.answer(request, response).catch((error) => {
        console.error(error);
        response.destroy();
      });
    });
    server.on("upgrade", (request, socket, head) => this.openSocket(request, socket as Socket, head));
  }

  /** Fails when the port is taken; 0 takes any free one. */
  static async listen(
    port: number,
    pageFolder: string,
    data: DataDirectory,
    sessions: SessionKeeper,
    films: Films,
    frameSource: string,
  ): Promise<HostServer> {
    const server = createServer();
    await new Promise<void>((resolve, reject) => {
      server.once("error", reject);
      server.listen(port, "127.0.0.1", resolve);
    });
    const { port: ownPort } = server.address() as AddressInfo;
    // The constructor attaches the handlers right after listening began, with no wait in between
    // in which a request could go unanswered.
    return new HostServer(server, ownPort, pageFolder, data, sessions, films, frameSource);
  }

  newAddress(): string {
    return this.guard.newAddress();
  }

  /** An address without a secret, for the command line of the window's browser. */
  newWindowAddress(): Promise<string> {
    return this.entryPage.lead(this.guard.newWindowAddress());
  }

  get startKey(): string {
    return this.guard.startKey;
  }

  close(): void {
    this.entryPage.remove();
    this.server.close();
    // close() alone waits for requests that are still running, such as a long stream.
    this.server.closeAllConnections();
  }

  private async answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    const url = addressOf(request);
    const { basePath } = this.guard;
    if (!url || !this.guard.isAddressedHere(request)) return refuse(response);
    // This and "/address" come before the cookie check: the caller has none yet and proves itself
    // with a code or the start key.
    if (url.pathname === "/open") return this.letIn(url.searchParams.get("code"), response);
    if (url.pathname === "/address" && this.guard.hasStartKey(request)) {
      response.end(await (url.searchParams.has("window") ? this.newWindowAddress() : this.newAddress()));
      return;
    }
    // A wrong start key ends here too. Path and cookie fail with the same answer, so it doesn't
    // tell which was wrong.
    if (!url.pathname.startsWith(basePath) || !this.guard.hasSecret(request)) return refuse(response);

    // The URL parser has resolved plain "..", but decoding can bring up new ones: "..%2fa" becomes
    // "../a". So servedFile and pageFile have to check what they get.
    const path = decodePath(url.pathname.slice(basePath.length));
    if (path === null) return refuse(response);
    if (request.method === "PUT" && path.startsWith("upload/"))
      return takeIn(this.data, path.slice("upload/".length), request, response);
    if (request.method !== "GET" && request.method !== "HEAD") {
      response.writeHead(405).end();
    } else if (path.startsWith("file/")) {
      // The slash stays, which makes the path absolute: "file/tmp/a.png" becomes "/tmp/a.png".
      const file = await servedFile(this.data, path.slice("file".length));
      if (file) await sendFile(request, response, file, receivedFileHeaders);
      else response.writeHead(404).end();
    } else if (path.startsWith("stream/")) {
      await this.sendStream(path, request, response);
    } else if (path.startsWith("film/")) {
      const file = await this.films.file(path.slice("film/".length));
      if (file) await sendFile(request, response, file, receivedFileHeaders);
      else response.writeHead(404).end();
    } else {
      const file = pageFile(this.pageFolder, path);
      if (file) await sendFile(request, response, file, this.pageHeaders);
      else response.writeHead(404).end();
    }
  }

  /** A file that is still being downloaded, as "stream/NAME/SIZE". */
  private sendStream(path: string, request: IncomingMessage, response: ServerResponse): Promise<void> {
    // "stream/abc/5000" gives the name "abc" and the size 5000. A missing size becomes NaN, which
    // sendStream answers with 404.
    const [, name = "", size] = path.split("/");
    return sendStream(request, response, Number(size), partSource(this.data, this.sessions, name));
  }

  private letIn(code: string | null, response: ServerResponse): void {
    const cookie = this.guard.exchange(code);
    // Must follow the exchange, which uses up the code: the file goes when the last promised
    // window has come, and stays while another is awaited.
    if (!this.guard.awaitsWindow) this.entryPage.remove();
    if (!cookie) refuse(response);
    else
      response
        .writeHead(303, { ...commonHeaders, location: this.guard.basePath, "set-cookie": cookie })
        .end();
  }

  private get pageHeaders(): Record<string, string> {
    return {
      ...commonHeaders,
      "content-security-policy": pagePolicy(this.port, this.frameSource),
      "permissions-policy": pagePermissions,
    };
  }

  private openSocket(request: IncomingMessage, socket: Socket, head: Buffer): void {
    // The server doesn't look after it any more, and its other end may be gone.
    socket.on("error", () => socket.destroy());
    if (!this.guard.mayOpenSocket(request)) {
      socket.end("HTTP/1.1 403 Forbidden\r\nConnection: close\r\n\r\n");
      return;
    }
    const url = addressOf(request);
    const { basePath } = this.guard;
    if (url?.pathname === `${basePath}services`) {
      this.sockets.handleUpgrade(request, socket, head, (accepted) => this.sessions.accept(accepted));
    } else if (
      url?.pathname !== `${basePath}td` ||
      !this.sessions.attachLibrary(url.searchParams.get("session"), request, socket, head)
    ) {
      // Also reached when the address can't be parsed. When attachLibrary returns true, the socket
      // is left to it and nothing is written here.
      socket.end("HTTP/1.1 404 Not Found\r\nConnection: close\r\n\r\n");
    }
  }
}

/** Null for what is no address, such as "//". */
function addressOf(request: IncomingMessage): URL | null {
  // The base only completes a bare path; later steps use the path and query, never its host.
  const [path, base] = [request.url ?? "/", "http://127.0.0.1"];
  return URL.canParse(path, base) ? new URL(path, base) : null;
}

function refuse(response: ServerResponse): void {
  const text = "This address doesn't open the program (any more). Start it again to get a new one.";
  response.writeHead(403, { ...commonHeaders, "content-type": "text/plain; charset=utf-8" }).end(text);
}

function decodePath(path: string): string | null {
  try {
    return decodeURIComponent(path);
  } catch {
    return null;
  }
}
