import { randomBytes } from "node:crypto";
import { createServer, type Server } from "node:http";
import type { AddressInfo } from "node:net";
import { type PartSource, sendStream } from "../server/sendStream.ts";

/**
 * Lets ffmpeg read a film that is still being downloaded, and nobody else. Command lines can be read by others, so the
 * secret goes through its environment: it believes that it asks a proxy.
 */
export class FilmInput {
  /** What ffmpeg opens. Only films: a playlist that pretends to be one could name other files and addresses. */
  static readonly options = [
    ..."-protocol_whitelist http,tcp -format_whitelist mov,matroska,avi,flv,mpegts,mpeg,asf,ogg".split(" "),
    ...["-i", "http://film/"],
  ];

  private constructor(
    private readonly server: Server,
    readonly environment: NodeJS.ProcessEnv,
  ) {}

  static async open(size: number, source: PartSource): Promise<FilmInput> {
    const secret = randomBytes(24).toString("hex");
    const expected = `Basic ${Buffer.from(`film:${secret}`).toString("base64")}`;
    const server = createServer((request, response) => {
      if (request.headers["proxy-authorization"] !== expected) {
        response.writeHead(407, { "proxy-authenticate": 'Basic realm="film"' }).end();
        return;
      }
      sendStream(request, response, size, source, Number.POSITIVE_INFINITY).catch(() => response.destroy());
    });
    await new Promise<void>((resolve, reject) => {
      server.once("error", reject);
      server.listen(0, "127.0.0.1", resolve);
    });
    const { port } = server.address() as AddressInfo;
    const proxy = `http://film:${secret}@127.0.0.1:${port}`;
    return new FilmInput(server, { ...process.env, http_proxy: proxy, no_proxy: "" });
  }

  close(): void {
    this.server.close();
    this.server.closeAllConnections();
  }
}
