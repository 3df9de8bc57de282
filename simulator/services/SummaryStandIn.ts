/*
 * Answers summary requests over HTTP with a text worked out from the messages in them, or fails in
 * a chosen way. `start` gives an instance that already listens. Each request goes through
 * `answer`, which checks and records it, and then to `send`, which shapes the reply by `mood`.
 * Callers change `mood` to try out failures and read `asked` to see what came in.
 */
import { once } from "node:events";
import { createServer, type IncomingMessage, type Server, type ServerResponse } from "node:http";
import type { AddressInfo } from "node:net";
import { summaryReply } from "./summaryReply.ts";

/** How the service answers: as it should, never, with half an answer, with what nobody asked for, or not to strangers. */
type Mood = "good" | "silent" | "cutOff" | "nonsense" | "unwilling";

interface AskedSummary {
  readonly authorization?: string;
  readonly model: string;
  readonly messages: readonly { readonly role: string; readonly content: string }[];
}

/** A service with a chat-completions interface on this machine, which summarises without a language model. */
export class SummaryStandIn {
  mood: Mood = "good";
  readonly asked: AskedSummary[] = [];

  private constructor(private readonly server: Server) {}

  static async start(): Promise<SummaryStandIn> {
    // `service` is declared only on the next line, but the handler first runs when a request
    // comes, which is later.
    const server = createServer((request, response) => void service.answer(request, response));
    const service = new SummaryStandIn(server);
    // Port 0 lets the system pick a free one, which `address` reads afterwards. The server alone
    // doesn't keep the process running.
    server.listen(0, "127.0.0.1").unref();
    await once(server, "listening");
    return service;
  }

  get address(): string {
    return `http://127.0.0.1:${(this.server.address() as AddressInfo).port}/v1`;
  }

  close(): void {
    // A request that `silent` left without an answer would otherwise hold its connection open.
    this.server.closeAllConnections();
    this.server.close();
  }

  private async answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
    try {
      if (request.method !== "POST" || request.url !== "/v1/chat/completions") {
        response.writeHead(404).end();
        return;
      }
      // Decided before the body is read, so refused requests don't show up in `asked`.
      if (this.mood === "unwilling") {
        response.writeHead(401).end(JSON.stringify({ error: { message: "Wrong key" } }));
        return;
      }
      const parts: Buffer[] = [];
      for await (const part of request) parts.push(part);
      const body: AskedSummary = JSON.parse(Buffer.concat(parts).toString());
      this.asked.push({ ...body, authorization: request.headers.authorization });
      const content = summaryReply(body.messages.map((message) => message.content).join("\n"));
      this.send(response, JSON.stringify({ choices: [{ message: { role: "assistant", content } }] }));
    } catch {
      // A body that isn't JSON ends here without having been recorded.
      response.writeHead(400).end();
    }
  }

  private send(response: ServerResponse, text: string): void {
    switch (this.mood) {
      case "silent":
        return;
      case "cutOff":
        // Announces twice the length, sends 20 characters and breaks the connection, so the reader
        // can tell that the rest is missing.
        response.writeHead(200, { "content-length": text.length * 2 });
        response.write(text.slice(0, 20), () => response.destroy());
        return;
      case "nonsense":
        response.end("<html>Welcome to the router</html>");
        return;
      default:
        response.writeHead(200, { "content-type": "application/json" }).end(text);
    }
  }
}
