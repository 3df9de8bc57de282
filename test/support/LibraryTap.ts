import type { Page } from "playwright-core";

interface Tap {
  /** The "@type" of everything that the page asked TDLib, in order. */
  readonly sent: string[];
  ask(request: object): Promise<{ readonly "@type": string }>;
}

declare const libraryTap: Tap;

/** Listens in on what a page and TDLib say to each other, and asks TDLib as if the page did. */
export class LibraryTap {
  private constructor(private readonly page: Page) {}

  /** Must come before the page opens the program. */
  static async install(page: Page): Promise<LibraryTap> {
    await page.addInitScript(install);
    return new LibraryTap(page);
  }

  sent(): Promise<string[]> {
    return this.page.evaluate(() => libraryTap.sent);
  }

  /** The "@type" of the answer that the account with client id 1 gets. */
  ask(request: object): Promise<string> {
    return this.page.evaluate(async (asked) => (await libraryTap.ask(asked))["@type"], request);
  }
}

/** Runs in the page, on its own. */
function install(): void {
  const sent: string[] = [];
  let socket: WebSocket;
  let questions = 0;
  class TappedSocket extends WebSocket {
    constructor(address: string) {
      super(address);
      if (address.includes("td?session")) socket = this;
    }

    override send(data: string | Blob | BufferSource): void {
      if (this === socket) {
        for (const line of String(data).split("\n")) {
          const type = /^\d+ .*?"@type":"(\w+)"/.exec(line)?.[1];
          if (type) sent.push(type);
        }
      }
      super.send(data);
    }
  }
  const ask = (request: object) =>
    new Promise((resolve) => {
      questions += 1;
      const tag = `"tap ${questions}"`;
      const listen = ({ data }: MessageEvent<string>) => {
        const answer = data.includes(tag) && data.split("\n").find((line) => line.includes(tag));
        if (!answer) return;
        socket.removeEventListener("message", listen);
        resolve(JSON.parse(answer));
      };
      socket.addEventListener("message", listen);
      WebSocket.prototype.send.call(socket, `1 ${JSON.stringify({ ...request, "@extra": JSON.parse(tag) })}`);
    });
  Object.assign(globalThis, { WebSocket: TappedSocket, libraryTap: { sent, ask } });
}
