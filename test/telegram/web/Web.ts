import { once } from "node:events";
import { createServer, type IncomingMessage, type Server } from "node:http";
import { OwnNetwork } from "../line/OwnNetwork.ts";
import { type ServiceName, services } from "./services.ts";

export interface WebRequest {
  readonly method: string;
  /** Below the service's own address, and as it came over the line. */
  readonly path: string;
  readonly query: URLSearchParams;
  readonly headers: IncomingMessage["headers"];
  readonly body: string;
}

export interface WebAnswer {
  readonly status?: number;
  /** Whatever is neither a text nor bytes goes as JSON. */
  readonly body?: unknown;
}

export type WebService = (request: WebRequest) => WebAnswer | Promise<WebAnswer>;

const base = `http://127.0.0.1:${OwnNetwork.webPort}`;
export const addressOf = (name: ServiceName) => `${base}/${name}`;

/**
 * The web as a program in a network of its own finds it: the services that it asks, each as particular as the real one.
 * What they were asked can be read here, and one may be put in another's place for a while.
 */
export class Web {
  readonly asked: (WebRequest & { readonly service: string })[] = [];
  readonly services: Record<string, WebService> = { ...services };
  private readonly server: Server = createServer((request, response) => {
    void this.answer(request).then(({ status = 200, body = "" }) => {
      const bytes = typeof body === "string" || Buffer.isBuffer(body) ? body : JSON.stringify(body);
      response.writeHead(status).end(bytes);
    });
  });

  /** For the program's host: where each service is. */
  static readonly environment = {
    ZELK_GEOCODING_URL: addressOf("geocoding"),
    ZELK_LINGVA_URL: addressOf("lingva"),
    ZELK_MAP_TILE_URL: addressOf("mapTiles"),
    ZELK_MY_MEMORY_URL: addressOf("myMemory"),
    ZELK_SUMMARY_URL: `${addressOf("summary")}/v1`,
  };

  async listen(socket: string): Promise<void> {
    await once(this.server.listen(socket), "listening");
  }

  close(): void {
    this.server.closeAllConnections();
    this.server.close();
  }

  /** What one service was asked, the newest last. */
  askedOf(service: ServiceName): readonly WebRequest[] {
    return this.asked.filter((request) => request.service === service);
  }

  private async answer(request: IncomingMessage): Promise<WebAnswer> {
    const parts: Buffer[] = [];
    for await (const part of request) parts.push(part);
    const { pathname, searchParams: query } = new URL(request.url!, base);
    const [, service = "", path = ""] = /^\/([^/]*)(.*)$/.exec(pathname) ?? [];
    const { method = "", headers } = request;
    const asked = { method, path, query, headers, body: Buffer.concat(parts).toString() };
    this.asked.push({ service, ...asked });
    return this.services[service]?.(asked) ?? { status: 404 };
  }
}
