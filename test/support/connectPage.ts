import { vi } from "vitest";
import { WebSocket } from "ws";
import { HostConnection } from "../../src/platform/host/HostConnection.ts";
import { SocketTdBindings } from "../../src/platform/host/SocketTdBindings.ts";

export interface PageSide {
  readonly host: HostConnection;
  readonly library: SocketTdBindings;
  /** Every text from the library so far. */
  readonly texts: string[];
  /** Ends the page as a browser does when it is closed. */
  readonly close: () => void;
  /** Sends what no page of ours would, over the socket whose address has this name. */
  readonly sendRaw: (name: string, data: string | Uint8Array) => void;
}

/**
 * Uses up an address and makes this process a browser for it; `connectPage` then opens pages. Gives the headers
 * that a browser adds.
 */
export async function enter(address: string): Promise<{ readonly cookie: string; readonly origin: string }> {
  const { headers } = await fetch(address, { redirect: "manual" });
  const cookie = headers.get("set-cookie")?.split(";")[0] ?? "";
  const page = new URL(headers.get("location") ?? "", address);
  const added = { cookie, origin: page.origin };
  class PageSocket extends WebSocket {
    constructor(url: string) {
      super(url, { headers: added });
      sockets.push(this);
    }
  }
  vi.stubGlobal("WebSocket", PageSocket);
  vi.stubGlobal("document", { baseURI: page.href });
  return added;
}

let sockets: WebSocket[] = [];

/** The page's own way to the host and the library, without a browser around it. */
export async function connectPage(takeOver = false): Promise<PageSide> {
  sockets = [];
  const host = await HostConnection.open({ takeOver });
  const library = await SocketTdBindings.open(host);
  const own = sockets;
  const texts: string[] = [];
  library.receive((text) => texts.push(text));
  const close = () => {
    for (const socket of own) socket.terminate();
  };
  const sendRaw: PageSide["sendRaw"] = (name, data) =>
    own.find(({ url }) => new URL(url).pathname.endsWith(`/${name}`))?.send(data);
  return { host, library, texts, close, sendRaw };
}
