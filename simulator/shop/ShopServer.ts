/*
 * Serves one page with its script, style and pictures over HTTP from a free port on this machine.
 * `start` resolves once the server listens, and `origin` can be read only from then on. `answer`
 * compares each request with that origin, and gives a 404 to whatever isn't a GET for a known path
 * there.
 */
import { createServer, type IncomingMessage, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { sample } from "../media/sample.ts";
import style from "./shop.css?raw";
import page from "./shop.html?raw";
import script from "./shop.js?raw";

const files: Readonly<Record<string, readonly [type: string, content: string]>> = {
  "/": ["text/html; charset=utf-8", page],
  "/shop.js": ["text/javascript; charset=utf-8", script],
  "/shop.css": ["text/css; charset=utf-8", style],
};
/**
 * The name in brackets picks the photo: "/cake.jpg" is read from "photos/cake-0.jpg". Other names
 * never get as far as `sample`.
 */
const pictures = /^\/(bread|cake|coffee)\.jpg$/;

const policy = [
  "default-src 'none'",
  "script-src 'self'",
  "style-src 'self'",
  "img-src 'self'",
  "base-uri 'none'",
  "form-action 'none'",
  "frame-ancestors http://127.0.0.1:*",
].join("; ");

/** The bakery's mini app, on a server of its own: to the browser it is as foreign as every bot's page. */
export class ShopServer {
  private readonly server = createServer((request, response) => void this.answer(request, response));

  static async start(): Promise<ShopServer> {
    const shop = new ShopServer();
    await new Promise<void>((resolve, reject) => {
      // A failure to listen comes as an event, without which the promise would never settle.
      shop.server.once("error", reject);
      shop.server.listen(0, "127.0.0.1", resolve);
    });
    return shop;
  }

  /** By name, since pages of one site share a process, and the program's is at "127.0.0.1". */
  get origin(): string {
    return `http://localhost:${(this.server.address() as AddressInfo).port}`;
  }

  close(): void {
    this.server.close();
    this.server.closeAllConnections();
  }

  private async answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    // The query is meant for the script in the page, so "/?keyboard" is still "/".
    const path = (request.url ?? "/").split("?")[0]!;
    const isMeant = request.method === "GET" && `http://${request.headers.host}` === this.origin;
    const file = isMeant && Object.hasOwn(files, path) ? files[path] : undefined;
    const picture = isMeant ? pictures.exec(path)?.[1] : undefined;
    const common = { "content-security-policy": policy, "x-content-type-options": "nosniff" };
    if (file) response.writeHead(200, { ...common, "content-type": file[0] }).end(file[1]);
    else if (picture)
      response
        .writeHead(200, { ...common, "content-type": "image/jpeg" })
        .end(await sample(`photos/${picture}-0.jpg`).read());
    else response.writeHead(404, common).end();
  }
}
